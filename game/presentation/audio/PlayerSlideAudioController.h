// What the player hears all the time: water under the ring, louder and higher with the speed, and wind in a flight that
// lasts. From the race's start, or a revival, to the end of its sound.
#pragma once

#include "engine/async/Task.h"
#include "engine/scene/Component.h"

namespace flumeway {

class CharController;
class LoopingSfx;
class PlayerCharController;
enum class CharacterStatus;

class PlayerSlideAudioController : public engine::Component {
    COMPONENT_TYPE(PlayerSlideAudioController, engine::Component)

public:
    void StopAllLoops();

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void OnStatusChange(engine::Ref<CharController> rider, CharacterStatus before, CharacterStatus now);
    void OnSlingshotReleased();
    void OnRaceStart();
    void OnRevive();
    void OnGameplayAudioStop();

    bool IsOnTube() const;
    void StartSlideLoops();
    void StopSlideLoops();
    void ApplySpeedAtOnce();
    void ApplySmoothedSpeed();
    void StartFlyingLoopAfterDelay();
    void StopFlyingLoop();
    engine::Task<> StartFlyingLoop(engine::CancelToken token);
    engine::Task<> StartSlideLoopsNextFrame(engine::CancelToken life);

    engine::Ref<LoopingSfx> _slideLoop, _slideSpeedLoop, _flyingLoop;
    engine::Ref<PlayerCharController> _player;
    float _slideLoopMinVolume = 0, _slideLoopMaxVolume = 0.6f, _slideLoopPitch = 1;
    float _minSpeedForRamp = 5, _maxSpeedForRamp = 30;  // metres per second: quietest and loudest
    float _slideSpeedMinVolume = 0, _slideSpeedMaxVolume = 0.6f, _slideSpeedMinPitch = 0.85f,
          _slideSpeedMaxPitch = 1.25f;
    float _speedSmoothing = 8;  // per second
    float _flyingVolume = 0.65f, _flyingPitch = 1;
    int _flyingStartDelayMs = 600;

    std::optional<engine::CancelSource> pendingFlight;
    float _smoothedSpeed = 0;
    bool _isSliding = false, _isRaceStarted = false;
};

}  // namespace flumeway
