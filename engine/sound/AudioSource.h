// Plays a clip, and any number of one-shots over it, where its object stands or everywhere. One-shots
// follow the source's volume and pitch and end with it. Switching the source or its object off stops all.
#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/Sound.h"

namespace engine {

class AudioSource final : public Component {
    COMPONENT_TYPE(AudioSource, Component)

public:
    void Play();                       // from the beginning; nothing without a clip, or while switched off
    void Stop(float fadeSeconds = 0);  // the one-shots too
    bool IsPlaying() const { return Sound::IsPlaying(voice); }  // the clip; one-shots don't count
    void PlayOneShot(const Ref<AudioClip>& oneShot, float volumeScale = 1);

    Ref<AudioClip> Clip() const { return clip; }
    void SetClip(const Ref<AudioClip>& value);  // another one than before stops what plays
    bool IsLooping() const { return loop; }
    void SetLooping(bool value);
    float Volume() const { return volume; }
    void SetVolume(float value);  // 0 to 1
    float Pitch() const { return pitch; }
    void SetPitch(float value);
    void SetMuted(bool value);
    Ref<AudioGroup> Group() const { return group; }
    void SetGroup(const Ref<AudioGroup>& value);
    float Time() const { return Sound::TimeOf(voice); }  // seconds into the clip
    void SetTime(float seconds);                         // also before Play, which then begins there
    void SetPlayOnEnable(bool value) { playOnEnable = value; }
    void SetPositional(float minDistance, float maxDistance);  // linear roll-off between the two
    float AudibleVolume() const { return Sound::AudibleVolume(voice); }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;
    void OnFieldsRead() override;

private:
    struct OneShot {
        VoiceId voice;
        float volumeScale;
    };
    VoiceSettings Settings(float volumeScale) const;
    void Apply();

    Ref<AudioClip> clip;
    Ref<AudioGroup> group;
    float volume = 1, pitch = 1;
    bool loop = false, mute = false, playOnEnable = false;
    bool positional = false;
    float minDistance = 1, maxDistance = 500;

    VoiceId voice;
    float startTime = 0;
    std::vector<OneShot> oneShots;
};

// Hears for the player: one stands on the camera.
class AudioListener final : public Component {
    COMPONENT_TYPE(AudioListener, Component)

protected:
    void OnLateFrame() override;
};

}  // namespace engine
