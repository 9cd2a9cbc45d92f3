#include "game/race/riders/RiderSpeed.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/flow/mechanics/VelocityPercentageScale.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

void RiderSpeed::Reset() {
    ResolveSpeedCap();
    difficultySpeed = CurrentControlWaterSpeed = raceSpeed = 0;
    speedMultiplier = 1;
    lockSpeed = false;
    StopSpeedChange();
    SetSpeed(0);
}

void RiderSpeed::ResolveSpeedCap() {
    maxSpeedCap = Infinity;
    const std::optional<RaceInCups>& race = RaceInCups::Current();
    if (FeatureManager::IsOn(&FeatureConfiguration::SpeedCapAbTest) && race)
        FeatureManager::Configuration().SpeedCapAbTest.Config().TryGetMaxSpeedForCup(race->cupNumber, maxSpeedCap);
}

float RiderSpeed::ComputeTotalSpeed(bool includePowerTiers) const {
    float interaction = deltaIteractionSpeed;
    if (includePowerTiers && interaction > 0) interaction *= powerTierBoostMultiplier;
    const float sum =
        difficultySpeed + (interaction + (rider.followSpeed + defaultSpeed + CurrentControlWaterSpeed + raceSpeed));
    float speed = Max(MinSpeed, includePowerTiers ? sum + powerTierSpeedBonus : sum);
    if (rider.SharkModeEnabled()) speed *= SHARK_BASE_SPEED + (includePowerTiers ? powerTierSharkSpeedBonus : 0);
    return VelocityPercentageScale::ScaleSlideSpeed(Min(speed * speedMultiplier, maxSpeedCap));
}

void RiderSpeed::Push() const { PushInstead(ComputeTotalSpeed(true)); }
void RiderSpeed::PushInstead(float speed) const { rider.pathFollower->SetSpeed(speed); }

// The terms.

void RiderSpeed::SetSpeed(float deltaSpeed) {
    deltaIteractionSpeed = deltaSpeed;
    Push();
}

void RiderSpeed::SetDefaultSpeed(float speed) {
    defaultSpeed = speed;
    SetSpeed(0);
}

void RiderSpeed::SetRaceSpeed(float speed) {
    if (std::exchange(raceSpeed, speed) != speed) Push();
}

void RiderSpeed::SetPowerTierSpeed(float speedBonus, float sharkSpeedBonus, float boostMultiplier) {
    if (speedBonus == powerTierSpeedBonus && sharkSpeedBonus == powerTierSharkSpeedBonus &&
        boostMultiplier == powerTierBoostMultiplier)
        return;
    powerTierSpeedBonus = speedBonus;
    powerTierSharkSpeedBonus = sharkSpeedBonus;
    powerTierBoostMultiplier = boostMultiplier;
    Push();
}

void RiderSpeed::UpdateSpeedWithWater() {
    if (!rider.IsPlayer()) return;
    CurrentControlWaterSpeed =
        rider.minWaterSpeed + rider.maxWaterSpeed * (1 - rider.AbsRotation() / rider.maxControlRotation);
    if (rider.IsOnClosedTube()) CurrentControlWaterSpeed = Clamp(CurrentControlWaterSpeed, 0.0f, rider.maxWaterSpeed);
}

void RiderSpeed::Fade(float share) {
    speedMultiplier = Max(0.0f, speedMultiplier - share);
    Push();
}

// Timed changes.

void RiderSpeed::StartSpeedChange(float duration, float maxAcc, const Curve& curve, AccelerationCallback callback) {
    StopSpeedChange();
    _dotsSpeedChange = {.Active = true,
                        .StartTime = RaceDeterminism::Time(),
                        .Duration = duration,
                        .MaxAcceleration = maxAcc,
                        .Curve = curve,
                        .Callback = std::move(callback)};
    if (rider.UsesDotsReactions()) {
        SpeedChangePass();
        DotsRaceSimulation::AddBotReactions(&rider);
    } else {
        speedChangingRoutineC = rider.StartRoutine(SpeedChangeRoutine());
    }
}

Routine RiderSpeed::SpeedChangeRoutine() {
    while (_dotsSpeedChange.Active) {
        SpeedChangePass();
        co_await RaceDeterminism::NextStep();
    }
}

void RiderSpeed::SpeedChangePass() {
    if (_dotsSpeedChange.LastT < 1) {
        const float passed = RaceDeterminism::Time() - _dotsSpeedChange.StartTime;
        _dotsSpeedChange.LastT = _dotsSpeedChange.Duration > 0 ? passed / _dotsSpeedChange.Duration : 1;
        return SetSpeed(_dotsSpeedChange.Curve.Evaluate(_dotsSpeedChange.LastT) * _dotsSpeedChange.MaxAcceleration);
    }
    SetSpeed(0);
    _dotsSpeedChange.Active = false;
    if (const auto callback = std::exchange(_dotsSpeedChange.Callback, nullptr)) callback();
}

void RiderSpeed::StopSpeedChange() {
    speedChangingRoutineC.Stop();
    _dotsSpeedChange.Active = false;
}

}  // namespace flumeway
