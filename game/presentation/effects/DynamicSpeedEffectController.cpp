/*
 * Turns a speed into a smoothed share between two reference speeds, which derived classes apply in
 * SetEffect. The start of a race resets the share and lets it run; completion, restart and
 * countdown stop it and call ClearEffect. In between, each late frame moves the share towards its
 * target and applies it. The speed comes from the provider given to Init or, if so configured,
 * from the player's rider.
 */
#include "game/presentation/effects/DynamicSpeedEffectController.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "game/presentation/effects/InertiaRotation.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/PlayerCharController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

FIELDS(SlidingEffectsConfig, _useGlobalReferenceSpeed, _useGlobalLerpSpeed, _globalMinReferenceSpeed,
       _globalMaxReferenceSpeed, _globalLerpSpeed, PlayerOpenTubeConfig, _playerClosedTubeConfig, _defaultConfig,
       MinSpeedLinesParticlesCount, MaxSpeedLinesParticlesCount, MinSpeedLinesParticlesSpeed,
       MaxSpeedLinesParticlesSpeed, _minSpeedLinesReferenceSpeed, _maxSpeedLinesReferenceSpeed, _speedLinesLerpSpeed,
       MinFov, MaxFov, _minFovReferenceSpeed, _maxFovReferenceSpeed, _fovLerpSpeed, MinPlayerAnimationSpeed,
       MaxPlayerAnimationSpeed, _minPlayerAnimationReferenceSpeed, _maxPlayerAnimationReferenceSpeed,
       _playerAnimationLerpSpeed, MinPlayerParticlesScale, MaxPlayerParticlesScale, MinPlayerParticlesTrailTime,
       MaxPlayerParticlesTrailTime, MinPlayerParticlesTextureSpeed, MaxPlayerParticlesTextureSpeed,
       _minPlayerParticlesReferenceSpeed, _maxPlayerParticlesReferenceSpeed, _playerParticlesLerpSpeed)
FIELDS(DynamicSpeedEffectController, _config, _usePlayerSpeed)

namespace {
// One switch for all controllers. It starts off, so no effect is applied until it is set.
Static<bool> speedGatedVisuals(false);
}

bool DynamicSpeedEffectController::SpeedGatedVisualsEnabled() { return *speedGatedVisuals; }
void DynamicSpeedEffectController::SetSpeedGatedVisualsEnabled(bool on) { speedGatedVisuals = on; }

// The handlers are virtual, so a derived class's own versions are called. A class that overrides
// OnCreate has to call this one, or it hears of no race.
void DynamicSpeedEffectController::OnCreate() {
    EventBus::OnRaceStart.Add(this, &DynamicSpeedEffectController::OnRaceStart);
    EventBus::OnGameCompleted.Add(this, &DynamicSpeedEffectController::OnGameCompleted);
    EventBus::OnRestartLevel.Add(this, &DynamicSpeedEffectController::OnRestartLevel);
    EventBus::OnCountDownStart.Add(this, &DynamicSpeedEffectController::OnCountDownStart);
}

void DynamicSpeedEffectController::OnStart() {
    // Replaces a provider that Init gave before the start.
    if (_usePlayerSpeed) _speedProvider = PlayerController::Rider();
}

void DynamicSpeedEffectController::OnRaceStart() {
    _currentLerp = 0;
    _isRaceActive = true;
}

void DynamicSpeedEffectController::DeactivateAndClear() {
    _isRaceActive = false;
    // Zeroed before ClearEffect, so that an override reading SpeedLerp finds 0.
    _currentLerp = 0;
    ClearEffect();
}

bool DynamicSpeedEffectController::IsEffectActive() const {
    return SpeedGatedVisualsEnabled() && _speedProvider && _isRaceActive && GameManager::GameStarted();
}

float DynamicSpeedEffectController::TargetLerp() const {
    // With references of 20 and 60, a speed of 40 gives 0.5. A missing provider counts as speed 0.
    return InverseLerp(MinReferenceSpeed(), MaxReferenceSpeed(), _speedProvider ? _speedProvider->CurrentSpeed() : 0);
}

void DynamicSpeedEffectController::OnLateFrame() {
    // While inactive, the share and the effect stay as they were last set; only DeactivateAndClear
    // resets them.
    if (!IsEffectActive()) return;
    // The step follows the frame's time: at a lerp speed of 2, a frame of 0.02 seconds moves the
    // share by at most 0.04.
    _currentLerp = MoveTowards(_currentLerp, TargetLerp(), LerpSpeed() * Time::Delta());
    SetEffect();
}

}  // namespace flumeway
