// What changes a rider's speed for a while: boosts, pushes, brakes, tubes that do so, and a bot's ride as a shark.
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/presentation/camera/FovManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/ViewPulse.h"
#include "game/race/simulation/RaceDeterminism.h"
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

void CharController::CopySpeed(const CharController& source) { riderSpeed.PushInstead(source.GetBotCopySpeed()); }
void CharController::CopySpeedWithDelta(const CharController& source, float delta) {
    riderSpeed.PushInstead(Max(RiderSpeed::MinSpeed, source.GetBotCopySpeed() + delta));
}
void CharController::CopySpeedScaled(const CharController& source, float multiplier) {
    riderSpeed.PushInstead(Max(RiderSpeed::MinSpeed, source.GetBotCopySpeed() * multiplier));
}

float CharController::ScaledWithSlideWidth(float degrees) {
    const bool isWide = FeatureManager::IsOn(&FeatureConfiguration::WideTube);
    return isWide ? FeatureManager::Configuration().WideTube.Config().ScaleAngleWithSlideWidth(degrees) : degrees;
}

bool CharController::IsOnWater() const {
    constexpr float WaterAbsRotationBase = 45;
    return IsOnTube() && AbsRotation() < ScaledWithSlideWidth(WaterAbsRotationBase);
}

void CharController::DotsReactionsStep() {
    if (riderSpeed.IsChanging()) riderSpeed.SpeedChangePass();
    if (riderBumps.IsRunning()) riderBumps.DotsBumpPass();
}

// Boosts.

void CharController::Boost(Ref<Component> boosterCollectable, float duration, bool useVFX, bool isStartBoost,
                           bool isPerfectLandingBoost) {
    if (!CharacterAlive() || !IsOnTube() || IsBotSharkRiding()) return;
    charVisualController->BoostAnimation();
    if (auto* const booster = dynamic_cast<BoosterController*>(boosterCollectable.Get())) booster->Collect();
    SetCharacterInteractionStatus(CharInteractionStatus::Boosting);
    StopSpeedChange();
    const Ref<LevelManager> level = LevelManager::Registered();
    if (level && level->LevelSettingsProvider) {
        const LevelSetting& setting = level->LevelSettingsProvider->GetLevelSetting();
        riderSpeed.StartSpeedChange(duration < 0 ? setting.AccelerationDuration : duration, setting.MaxAcceleration,
                                    setting.AccelerationCurve, [this] { BoostingFinished(); });
    }
    if (IsPlayer()) {
        if (const Ref<PlayerController> player = PlayerController::Registered()) player->Boost();
        ViewPulse::Start(AnimatedFOVType::Speed_Boost);
    }
    charRigidController->StopBumpTrail();
    charRigidController->IsNewWaterBoostVisibilityHandled(useVFX, isPerfectLandingBoost);
    if (useVFX && boosterTrails) boosterTrails->SetActive(false);
    if (isStartBoost) StartBoostSucceed.Raise();
}

void CharController::BoosterTriggered(Ref<BoosterController> booster) {
    if (CharacterAlive()) Boost(booster, -1, true, false, false);
}

void CharController::BoostingFinished() {
    SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    if (IsOnTube()) charVisualController->StopBoostAnimation();
    else charVisualController->StopBoostAnimationInAir();
    charRigidController->IsNewWaterBoostVisibilityHandled(false, false);
    if (boosterTrails) boosterTrails->SetActive(false);
    charRigidController->StopBumpTrail();
    if (IsPlayer() && IsOnTube()) ViewPulse::Stop();
}

void CharController::ForceStopBoosting() {
    StopSpeedChange();
    SetSpeed(0);
    riderSpeed.lockSpeed = false;
    BoostingFinished();
}

void CharController::WavePowerUpBoost(const Curve& curve, float duration, float maxAcc) {
    riderSpeed.StartSpeedChange(duration, maxAcc, curve, [this] { charVisualController->StopBoostAnimation(); });
}

// Pushed by a racer behind.
void CharController::Accelerate(Racer pusher) {
    if (!IsActiveAndEnabled() || IsBotSharkRiding()) return;
    riderBumps.Remember(pusher);
    if (IsBoosting()) BoostingFinished();
    SetCharacterInteractionStatus(CharInteractionStatus::BumpedForward);
    if (pusher && pusher->IsPlayer()) EventBus::OnBump.Raise(CharInteractionStatus::BumpedForward);
    charRigidController->BumpTrail();
    if (const Ref<CharsIteractionManager> rules = CharsIteractionManager::Registered())
        riderSpeed.StartSpeedChange(rules->AccelerationDuration, riderSpeed.lockSpeed ? 0 : rules->MaxAcceleration,
                                    rules->AccelerationCurve, [this] { AccelerationFinished(); });
}

void CharController::AccelerationFinished() {
    SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    charRigidController->StopBumpTrail();
}

void CharController::Brake(bool, float brakeMultiply, float durMultiply) {
    constexpr float OnBoostTube = 20;
    if (!IsActiveAndEnabled()) return;
    Slow();
    if (const Ref<CharsIteractionManager> rules = CharsIteractionManager::Registered())
        riderSpeed.StartSpeedChange(rules->BrakingDuration * durMultiply,
                                    rules->MaxBraking * brakeMultiply * (riderSpeed.lockSpeed ? OnBoostTube : 1),
                                    rules->BrakingCurve, nullptr);
}

void CharController::Slow() {
    if (IsBoosting()) BoostingFinished();
    charRigidController->StopBumpTrail();
}

void CharController::ForceStopSlow() {
    StopSpeedChange();
    SetSpeed(0);
    SetCharacterInteractionStatus(CharInteractionStatus::Normal);
}

// Tubes that push or hold back while they are touched.

bool CharController::IsBoostTube(const Tube& tube) const {
    return tube && (tube->isBooster || (UsesStructuralTubeBoost() && tube->isDownwardTubeType));
}

bool CharController::IsOnAnyBoostTube() const {
    return std::any_of(tubes.TubesThatCharacterIsOn().begin(), tubes.TubesThatCharacterIsOn().end(),
                       [this](const Tube& tube) { return IsBoostTube(tube); });
}

void CharController::EnterSpeedTube(const Tube& tube) {
    if (IsBoostTube(tube)) {
        riderSpeed.lockSpeed = true;
        Boost(nullptr, std::numeric_limits<float>::max(), false, false, false);
    } else if (tube->isBrake) {
        riderSpeed.lockSpeed = true;
        Slow();
    }
}

// A steep section boosts from its first tube to the end of its last, which is no booster itself.
void CharController::LeaveSpeedTube(const Tube& tube) {
    const bool isSteepSection =
        !UsesStructuralTubeBoost() && !tube->isDownhillLane && tube->GetTubeType() == TubeType::Downward;
    if (isSteepSection ? !tube->isBooster && tube->isDownwardStartOrEnd : IsBoostTube(tube) && !IsOnAnyBoostTube()) {
        ForceStopBoosting();
    } else if (tube->isBrake) {
        riderSpeed.lockSpeed = false;
        ForceStopSlow();
    }
}

// Sharks.

void CharController::StartBotSharkRide(float multiplier) {
    if (IsPlayer() || IsBotSharkRiding()) return;
    if (IsBoosting()) ForceStopBoosting();
    else StopSpeedChange();
    botSharkSpeedMultiplier = multiplier;
    isBotShark = isShark = true;
    _botSharkNextPushTime = -Infinity;
}

bool CharController::TryUseBotSharkPush(float cooldown) {
    const float now = RaceDeterminism::Time();
    if (!IsBotSharkRiding() || now < _botSharkNextPushTime) return false;
    _botSharkNextPushTime = now + cooldown;
    return true;
}

void CharController::EndBotSharkRide() {
    if (!IsBotSharkRiding()) return;
    isBotShark = isShark = false;
    botSharkSpeedMultiplier = 1;
}

bool CharController::TryEndSharkModeAtTrackEnd() {
    if (!SharkModeEnabled()) return true;
    if (IsBotSharkRiding()) {
        EndBotSharkRide();
        return true;
    }
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!IsPlayer() || !player || !PowerUpsManager::IsGaugeActivationEnabled()) return false;
    player->ResetSharkMode();
    return !SharkModeEnabled();
}

}  // namespace flumeway
