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

FIELDS(SlidingEffectsConfig::Follow, minReferenceSpeed, maxReferenceSpeed, lerpSpeed)
FIELDS(SlidingEffectsConfig::Span, min, max)
FIELDS(SlidingEffectsConfig, FIELD_AS(useGlobalReferenceSpeed, "_useGlobalReferenceSpeed"),
       FIELD_AS(useGlobalLerpSpeed, "_useGlobalLerpSpeed"), global, speedLines, fov, playerAnimation, playerParticles,
       SpeedLinesParticlesCount, SpeedLinesParticlesSpeed, Fov, PlayerAnimationSpeed, PlayerParticlesScale,
       PlayerParticlesTrailTime, PlayerParticlesTextureSpeed)
FIELDS(DynamicSpeedEffectController, _config, _usePlayerSpeed)

namespace {
Static<bool> speedGatedVisuals(false);
}

bool DynamicSpeedEffectController::SpeedGatedVisualsEnabled() { return *speedGatedVisuals; }
void DynamicSpeedEffectController::SetSpeedGatedVisualsEnabled(bool on) { speedGatedVisuals = on; }

SlidingEffectsConfig::Follow SlidingEffectsConfig::Resolve(const Follow& own) const {
    const Follow& speeds = useGlobalReferenceSpeed ? global : own;
    return {speeds.minReferenceSpeed, speeds.maxReferenceSpeed, useGlobalLerpSpeed ? global.lerpSpeed : own.lerpSpeed};
}

void DynamicSpeedEffectController::OnCreate() {
    EventBus::OnRaceStart.Add(this, &DynamicSpeedEffectController::OnRaceStart);
    EventBus::OnGameCompleted.Add(this, &DynamicSpeedEffectController::OnGameCompleted);
    EventBus::OnRestartLevel.Add(this, &DynamicSpeedEffectController::OnRestartLevel);
    EventBus::OnCountDownStart.Add(this, &DynamicSpeedEffectController::OnCountDownStart);
}

void DynamicSpeedEffectController::OnDestroy() {
    EventBus::OnRaceStart.Remove(this, &DynamicSpeedEffectController::OnRaceStart);
    EventBus::OnGameCompleted.Remove(this, &DynamicSpeedEffectController::OnGameCompleted);
    EventBus::OnRestartLevel.Remove(this, &DynamicSpeedEffectController::OnRestartLevel);
    EventBus::OnCountDownStart.Remove(this, &DynamicSpeedEffectController::OnCountDownStart);
}

void DynamicSpeedEffectController::OnStart() {
    const Ref<PlayerController> player = PlayerController::Instance();
    if (_usePlayerSpeed && player) speedProvider = player->characterController;
}

void DynamicSpeedEffectController::OnRaceStart() {
    currentLerp = 0;
    isRaceActive = true;
}

void DynamicSpeedEffectController::DeactivateAndClear() {
    isRaceActive = false;
    currentLerp = 0;
    ClearEffect();
}

bool DynamicSpeedEffectController::IsEffectActive() const {
    return SpeedGatedVisualsEnabled() && speedProvider && isRaceActive && GameManager::GameStarted();
}

float DynamicSpeedEffectController::TargetLerp() const {
    const SlidingEffectsConfig::Follow follow = GetFollow();
    return InverseLerp(follow.minReferenceSpeed, follow.maxReferenceSpeed,
                       speedProvider ? speedProvider->CurrentSpeed() : 0);
}

void DynamicSpeedEffectController::OnLateFrame() {
    if (!IsEffectActive()) return;
    currentLerp = MoveTowards(currentLerp, TargetLerp(), GetFollow().lerpSpeed * Time::Delta());
    SetEffect();
}

}  // namespace flumeway
