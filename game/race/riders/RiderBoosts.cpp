#include "game/race/riders/RiderBoosts.h"

#include "game/foundation/FeatureManager.h"
#include "game/presentation/camera/FovManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/RiderDuties.h"
#include "game/race/riders/ViewPulse.h"
#include "game/race/track/BoosterController.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

// Downward tubes then push as boosters do.
bool UsesStructuralTubeBoost() { return FeatureManager::IsOn(&FeatureConfiguration::LevelGeneration); }

}  // namespace

void RiderBoosts::Boost(Ref<Component> boosterCollectable, float duration, bool useVFX, bool isStartBoost,
                        bool isPerfectLandingBoost) {
    if (!rider.CharacterAlive() || !rider.IsOnTube() || duties.shark.IsBotSharkRiding()) return;
    rider.charVisualController->BoostAnimation();
    if (auto* const booster = dynamic_cast<BoosterController*>(boosterCollectable.Get())) booster->Collect();
    rider.SetCharacterInteractionStatus(CharInteractionStatus::Boosting);
    duties.speed.StopSpeedChange();
    const Ref<LevelManager> level = LevelManager::Registered();
    if (level && level->LevelSettingsProvider) {
        const LevelSetting& setting = level->LevelSettingsProvider->GetLevelSetting();
        duties.speed.StartSpeedChange(duration < 0 ? setting.AccelerationDuration : duration, setting.MaxAcceleration,
                                      setting.AccelerationCurve, [this] { BoostingFinished(); });
    }
    if (rider.IsPlayer()) {
        if (const Ref<PlayerController> player = PlayerController::Registered()) player->Boost();
        ViewPulse::Start(AnimatedFOVType::Speed_Boost);
    }
    rider.charRigidController->StopBumpTrail();
    rider.charRigidController->IsNewWaterBoostVisibilityHandled(useVFX, isPerfectLandingBoost);
    if (useVFX && rider.boosterTrails) rider.boosterTrails->SetActive(false);
    if (isStartBoost) rider.StartBoostSucceed.Raise();
}

void RiderBoosts::BoostingFinished() {
    rider.SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    if (rider.IsOnTube()) rider.charVisualController->StopBoostAnimation();
    else rider.charVisualController->StopBoostAnimationInAir();
    HideEffects();
}

void RiderBoosts::HideEffects() {
    rider.charRigidController->IsNewWaterBoostVisibilityHandled(false, false);
    if (rider.boosterTrails) rider.boosterTrails->SetActive(false);
    rider.charRigidController->StopBumpTrail();
    if (rider.IsPlayer() && rider.IsOnTube()) ViewPulse::Stop();
}

void RiderBoosts::ForceStopBoosting() {
    duties.speed.StopSpeedChange();
    duties.speed.SetSpeed(0);
    duties.speed.lockSpeed = false;
    BoostingFinished();
}

// The boost or push that it takes the place of has no end of its own any more.
void RiderBoosts::WavePowerUpBoost(const Curve& curve, float duration, float maxAcc) {
    duties.speed.StartSpeedChange(duration, maxAcc, curve, [this] {
        rider.charVisualController->StopBoostAnimation();
        HideEffects();
    });
}

// Pushed by a racer behind.
void RiderBoosts::Accelerate(Racer pusher) {
    if (!rider.IsActiveAndEnabled() || duties.shark.IsBotSharkRiding()) return;
    duties.bumps.Remember(pusher);
    if (rider.IsBoosting()) BoostingFinished();
    rider.SetCharacterInteractionStatus(CharInteractionStatus::BumpedForward);
    if (pusher && pusher->IsPlayer()) EventBus::OnBump.Raise(CharInteractionStatus::BumpedForward);
    rider.charRigidController->BumpTrail();
    if (const Ref<CharsIteractionManager> rules = CharsIteractionManager::Registered())
        duties.speed.StartSpeedChange(rules->AccelerationDuration, duties.speed.lockSpeed ? 0 : rules->MaxAcceleration,
                                      rules->AccelerationCurve, [this] { AccelerationFinished(); });
}

void RiderBoosts::AccelerationFinished() {
    rider.SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    rider.charRigidController->StopBumpTrail();
}

void RiderBoosts::Brake(float brakeMultiply, float durMultiply) {
    constexpr float OnBoostTube = 20;
    if (!rider.IsActiveAndEnabled()) return;
    Slow();
    if (const Ref<CharsIteractionManager> rules = CharsIteractionManager::Registered())
        duties.speed.StartSpeedChange(rules->BrakingDuration * durMultiply,
                                      rules->MaxBraking * brakeMultiply * (duties.speed.lockSpeed ? OnBoostTube : 1),
                                      rules->BrakingCurve, nullptr);
}

void RiderBoosts::BrakeFromObstacle() {
    constexpr float ObstacleHitBrakeMultiply = 1.5f, ObstacleHitBrakeDurationMultiply = 2;
    Brake(ObstacleHitBrakeMultiply, ObstacleHitBrakeDurationMultiply);
}

void RiderBoosts::Slow() {
    if (rider.IsBoosting()) BoostingFinished();
    rider.charRigidController->StopBumpTrail();
}

void RiderBoosts::ForceStopSlow() {
    duties.speed.StopSpeedChange();
    duties.speed.SetSpeed(0);
    rider.SetCharacterInteractionStatus(CharInteractionStatus::Normal);
}

// Tubes that push or hold back while they are touched.

bool RiderBoosts::IsBoostTube(const Tube& tube) const {
    return tube && (tube->isBooster || (UsesStructuralTubeBoost() && tube->isDownwardTubeType));
}

bool RiderBoosts::IsOnAnyBoostTube() const {
    return std::ranges::any_of(duties.tubes.TubesThatCharacterIsOn(),
                               [this](const Tube& tube) { return IsBoostTube(tube); });
}

void RiderBoosts::EnterSpeedTube(const Tube& tube) {
    if (IsBoostTube(tube)) {
        duties.speed.lockSpeed = true;
        Boost(nullptr, std::numeric_limits<float>::max(), false, false, false);
    } else if (tube->isBrake) {
        duties.speed.lockSpeed = true;
        Slow();
    }
}

// A steep section boosts from its first tube to the end of its last, which is no booster itself.
void RiderBoosts::LeaveSpeedTube(const Tube& tube) {
    const bool isSteepSection =
        !UsesStructuralTubeBoost() && !tube->isDownhillLane && tube->GetTubeType() == TubeType::Downward;
    if (isSteepSection ? !tube->isBooster && tube->isDownwardStartOrEnd : IsBoostTube(tube) && !IsOnAnyBoostTube()) {
        ForceStopBoosting();
    } else if (tube->isBrake) {
        duties.speed.lockSpeed = false;
        ForceStopSlow();
    }
}

}  // namespace flumeway
