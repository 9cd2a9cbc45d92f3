// A sound that an object keeps up: water, wind, a stretched band. It borrows a looping source when it first plays,
// waits while there is no audio yet, and gives the source back when it is destroyed. While it is switched off it
// starts nothing, but what sounds goes on.
#pragma once

#include "game/presentation/audio/AudioManager.h"

namespace flumeway {

class LoopingSfx : public engine::Component {
    COMPONENT_TYPE(LoopingSfx, engine::Component)

public:
    EAudioBus _bus = EAudioBus::Sfx;

    void Play(const engine::Ref<engine::AudioClip>& clip, float volume, float pitch);
    void Stop();
    void SetVolume(float volume);  // 0 to 1
    void SetPitch(float pitch);
    bool IsPlaying() const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    engine::Ref<AudioManager> ManagerOfSlot() const;  // none: no slot, or no longer ours
    void RequestPlayback();
    void PlayOn(AudioManager& manager);
    void OnAudioInitialized();
    void StopWaiting();

    int _slotId = LoopChannelPool::INVALID_SLOT;
    float _targetVolume = 1, _activePitch = 1;
    engine::Ref<engine::AudioClip> _activeClip;
    bool _shouldPlay = false;
    engine::Ref<AudioManager> _subscribedManager;  // whose start it waits for
};

}  // namespace flumeway
