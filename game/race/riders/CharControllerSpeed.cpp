// How fast a rider slides: the terms of its speed, and what changes them for a while.
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cups/CupManager.h"
#include "game/presentation/camera/FovManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/VelocityPercentageScale.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/ViewPulse.h"
#include "game/race/simulation/DotsRaceSimulation.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/BoosterController.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

// A factor on the whole speed, while MinSpeed is a floor under the sum before that factor.
constexpr float SHARK_BASE_SPEED = 1.2f;
constexpr float MinSpeed = 5;

// Downward tubes then push as boosters do.
bool UsesStructuralTubeBoost() { return FeatureManager::IsOn(&FeatureConfiguration::LevelGeneration); }

}  // namespace

// The terms are added, raised to MinSpeed, multiplied, then capped. A sum of 3 becomes 5, and in
// shark mode without a tier bonus 5 * 1.2 = 6. As the floor comes before speedMultiplier, a
// multiplier below 1 can still bring the result under 5. Without the power tiers, the result
// leaves out their bonuses and their boost multiplier.
float CharController::ComputeTotalSpeed(bool includePowerTiers) const {
    float interaction = deltaIteractionSpeed;
    // Only a push is strengthened. A negative interaction, which slows the rider, keeps its size.
    if (includePowerTiers && interaction > 0) interaction *= powerTierBoostMultiplier;
    const float sum =
        difficultySpeed + (interaction + (followSpeed + DefaultSpeed + CurrentControlWaterSpeed + raceSpeed));
    float speed = Max(MinSpeed, includePowerTiers ? sum + powerTierSpeedBonus : sum);
    if (SharkModeEnabled) speed *= SHARK_BASE_SPEED + (includePowerTiers ? powerTierSharkSpeedBonus : 0);
    return VelocityPercentageScale::ScaleSlideSpeed(Min(speed * speedMultiplier, maxSpeedCap));
}

void CharController::RefreshFollowSpeed() { pathFollower->SetSpeed(ComputeTotalSpeed(true)); }

// Replaces the interaction term rather than adding to it, so the last caller wins and 0 takes the
// rider back to its other terms.
void CharController::SetSpeed(float deltaSpeed) {
    deltaIteractionSpeed = deltaSpeed;
    RefreshFollowSpeed();
}

// Also clears the interaction term. A timed change that is still active writes its own value again
// at its next pass.
void CharController::SetDefaultSpeed(float speed) {
    DefaultSpeed = speed;
    SetSpeed(0);
}

// The exchange stores the new value and hands back the old one, so the follower is only touched
// when the two differ.
void CharController::SetRaceSpeed(float speedValue) {
    if (std::exchange(raceSpeed, speedValue) != speedValue) RefreshFollowSpeed();
}

void CharController::SetPowerTierSpeed(float speedBonus, float sharkSpeedBonus, float boostMultiplier) {
    if (speedBonus == powerTierSpeedBonus && sharkSpeedBonus == powerTierSharkSpeedBonus &&
        boostMultiplier == powerTierBoostMultiplier)
        return;
    powerTierSpeedBonus = speedBonus;
    powerTierSharkSpeedBonus = sharkSpeedBonus;
    powerTierBoostMultiplier = boostMultiplier;
    RefreshFollowSpeed();
}

// The copies write straight to the path follower and leave this rider's own terms alone, so the
// next RefreshFollowSpeed replaces what was copied.
void CharController::CopySpeed(const CharController& source) { pathFollower->SetSpeed(source.GetBotCopySpeed()); }
void CharController::CopySpeedWithDelta(const CharController& source, float delta) {
    pathFollower->SetSpeed(Max(MinSpeed, source.GetBotCopySpeed() + delta));
}
// The floor holds here too: a source speed of 20 with a multiplier of 0.2 gives 4, which becomes
// 5.
void CharController::CopySpeedScaled(const CharController& source, float multiplier) {
    pathFollower->SetSpeed(Max(MinSpeed, source.GetBotCopySpeed() * multiplier));
}

// Infinity comes first, so that without the test or the cup manager the Min in ComputeTotalSpeed
// changes nothing. The cap only reaches the follower when the speed is next computed.
void CharController::ResolveSpeedCap() {
    maxSpeedCap = Infinity;
    const Ref<CupManager> cups = CupManager::Registered();
    if (FeatureManager::IsOn(&FeatureConfiguration::SpeedCapAbTest) && cups)
        FeatureManager::Configuration().SpeedCapAbTest.Config().TryGetMaxSpeedForCup(cups->CurrentCupNumber(),
                                                                                     maxSpeedCap);
}

// It takes effect with the next push.
void CharController::UpdateSpeedWithWater() {
    // Kept for bots as well, because IsOnWater reads it for every rider.
    AbsRotation = Abs(currRot);
    if (!IsPlayer()) return;
    // Falls in a straight line from the middle of the slide outwards. With a minimum of 1, a
    // maximum of 4 and a control limit of 60 degrees, it is 5 at 0, 3 at 30 and 1 at 60.
    CurrentControlWaterSpeed = minWaterSpeed + maxWaterSpeed * (1 - AbsRotation / maxControlRotation);
    // A closed tube lets the rider go past the control limit, where the line turns negative: with
    // the same numbers, 180 degrees gives -7, which is held at 0. The upper bound also cuts the 5
    // in the middle to 4.
    if (IsOnClosedTube()) CurrentControlWaterSpeed = Clamp(CurrentControlWaterSpeed, 0.0f, maxWaterSpeed);
}

float CharController::ScaledWithSlideWidth(float degrees) {
    const bool isWide = FeatureManager::IsOn(&FeatureConfiguration::WideTube);
    return isWide ? FeatureManager::Configuration().WideTube.Config().ScaleAngleWithSlideWidth(degrees) : degrees;
}

bool CharController::IsOnWater() const {
    constexpr float WaterAbsRotationBase = 45;
    return IsOnTube() && AbsRotation < ScaledWithSlideWidth(WaterAbsRotationBase);
}

// Timed changes: a bot's are stepped with those of all bots, the player's by a routine.

void CharController::StartSpeedChange(float duration, float maxAcc, const Curve& curve,
                                      std::function<void()> callback) {
    // A rider has one timed change at a time. The new one overwrites the old one's state, and the
    // old callback is dropped without being called.
    StopSpeedChange();
    _dotsSpeedChange = {.Active = true,
                        .StartTime = RaceDeterminism::Time(),
                        .Duration = duration,
                        .MaxAcceleration = maxAcc,
                        .Curve = curve,
                        .Callback = std::move(callback)};
    if (UsesDotsReactions()) {
        // The first pass runs at once, so a bot's speed changes now and not only when
        // DotsReactionsStep next comes round.
        SpeedChangePass();
        DotsRaceSimulation::AddBotReactions(this);
    } else {
        speedChangingRoutineC = StartRoutine(SpeedChangeRoutine());
    }
}

// Ends by itself once SpeedChangePass clears Active.
Routine CharController::SpeedChangeRoutine() {
    while (_dotsSpeedChange.Active) {
        SpeedChangePass();
        co_await RaceDeterminism::NextStep();
    }
}

void CharController::SpeedChangePass() {
    // Tests the progress of the pass before, so the curve is still read once at or past its end
    // before the change finishes. With a duration of 1 second and steps of 0.5, the passes at 0,
    // 0.5 and 1 set a speed and the fourth ends it.
    if (_dotsSpeedChange.LastT < 1) {
        const float passed = RaceDeterminism::Time() - _dotsSpeedChange.StartTime;
        // A duration of 0 counts as complete and avoids a division by zero: one pass at the
        // curve's end, then the finish.
        _dotsSpeedChange.LastT = _dotsSpeedChange.Duration > 0 ? passed / _dotsSpeedChange.Duration : 1;
        return SetSpeed(_dotsSpeedChange.Curve.Evaluate(_dotsSpeedChange.LastT) * _dotsSpeedChange.MaxAcceleration);
    }
    SetSpeed(0);
    // Active and the callback are cleared before the call, so that a callback which starts another
    // change doesn't have its new state wiped afterwards.
    _dotsSpeedChange.Active = false;
    if (const auto callback = std::exchange(_dotsSpeedChange.Callback, nullptr)) callback();
}

// Leaves the interaction speed at its last value and doesn't run the callback. Whoever wants the
// rider back at its normal speed must also call SetSpeed(0), as ForceStopBoosting does.
void CharController::StopSpeedChange() {
    speedChangingRoutineC.Stop();
    _dotsSpeedChange.Active = false;
}

void CharController::DotsReactionsStep() {
    if (_dotsSpeedChange.Active) SpeedChangePass();
    if (_dotsBump.Active) DotsBumpPass(Infinity);
}

// Boosts.

void CharController::Boost(Ref<Component> boosterCollectable, float duration, bool useVFX, bool isStartBoost,
                           bool isPerfectLandingBoost) {
    // Nothing is collected or changed when the boost is refused, as the checks come before any
    // effect.
    if (!CharacterAlive || !IsOnTube() || IsBotSharkRiding) return;
    charVisualController->BoostAnimation();
    if (auto* const booster = dynamic_cast<BoosterController*>(boosterCollectable.Get())) booster->Collect();
    SetCharacterInteractionStatus(CharInteractionStatus::Boosting);
    StopSpeedChange();
    const Ref<LevelManager> level = LevelManager::Registered();
    // A negative duration stands for the level's own, as with the -1 of a booster. Without level
    // settings the rider still shows the boost, but no timed change starts and so BoostingFinished
    // isn't called by one.
    if (level && level->LevelSettingsProvider) {
        const LevelSetting& setting = level->LevelSettingsProvider->GetLevelSetting();
        StartSpeedChange(duration < 0 ? setting.AccelerationDuration : duration, setting.MaxAcceleration,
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
    if (CharacterAlive) Boost(booster, -1, true, false, false);
}

// Puts back the status and the effects but not the speed. As the callback of a timed change it
// runs after SetSpeed(0); other callers see to the speed themselves.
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
    // Stopping the change drops its callback, so BoostingFinished has to be called by hand below,
    // and the leftover push has to be cleared.
    StopSpeedChange();
    SetSpeed(0);
    lockSpeed = false;
    BoostingFinished();
}

// Leaves the interaction status alone, so Accelerate and Slow don't take this push for a boost.
void CharController::WavePowerUpBoost(const Curve& curve, float duration, float maxAcc) {
    StartSpeedChange(duration, maxAcc, curve, [this] { charVisualController->StopBoostAnimation(); });
}

// Pushed by a racer behind.
void CharController::Accelerate(Racer pusher) {
    if (!IsActiveAndEnabled() || IsBotSharkRiding) return;
    bumperChar = pusher;
    lastBumpedTime = RaceDeterminism::Time();
    // Has to come before the new status, because BoostingFinished sets it to Normal. The boost's
    // own callback won't run once StartSpeedChange replaces it.
    if (charInteractionStatus == CharInteractionStatus::Boosting) BoostingFinished();
    SetCharacterInteractionStatus(CharInteractionStatus::BumpedForward);
    if (pusher && pusher->IsPlayer()) EventBus::OnBump.Raise(CharInteractionStatus::BumpedForward);
    charRigidController->BumpTrail();
    // While a tube locks the speed, the push is 0 but still lasts its full time, so
    // AccelerationFinished clears the status and the trail as usual.
    if (const Ref<CharsIteractionManager> rules = CharsIteractionManager::Registered())
        StartSpeedChange(rules->AccelerationDuration, lockSpeed ? 0 : rules->MaxAcceleration, rules->AccelerationCurve,
                         [this] { AccelerationFinished(); });
}

void CharController::AccelerationFinished() {
    SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    charRigidController->StopBumpTrail();
}

void CharController::Brake(bool, float brakeMultiply, float durMultiply) {
    // Multiplies the braking while a tube locks the speed: a MaxBraking of 2 with a brakeMultiply
    // of 1.5 gives 3, and 60 there. MinSpeed still limits the sum that comes of it.
    constexpr float OnBoostTube = 20;
    if (!IsActiveAndEnabled()) return;
    Slow();
    if (const Ref<CharsIteractionManager> rules = CharsIteractionManager::Registered())
        StartSpeedChange(rules->BrakingDuration * durMultiply,
                         rules->MaxBraking * brakeMultiply * (lockSpeed ? OnBoostTube : 1), rules->BrakingCurve,
                         nullptr);
}

// Ends the state and effects of a boost, not its timed change, which Brake then replaces with its
// own.
void CharController::Slow() {
    if (charInteractionStatus == CharInteractionStatus::Boosting) BoostingFinished();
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

// Sets lockSpeed, which stays on until LeaveSpeedTube takes it off through ForceStopBoosting or
// directly. A tube that is both booster and brake counts as a booster.
void CharController::EnterSpeedTube(const Tube& tube) {
    if (IsBoostTube(tube)) {
        lockSpeed = true;
        // With so long a duration the progress stays at practically 0, so the push holds the
        // curve's first value until the boost is stopped from outside.
        Boost(nullptr, std::numeric_limits<float>::max(), false, false, false);
    } else if (tube->isBrake) {
        lockSpeed = true;
        Slow();
    }
}

// A steep section boosts from its first tube to the end of its last, which is no booster itself.
void CharController::LeaveSpeedTube(const Tube& tube) {
    const bool isSteepSection =
        !UsesStructuralTubeBoost() && !tube->isDownhillLane && tube->GetTubeType() == TubeType::Downward;
    // Outside steep sections the boost goes on while another boost tube is touched, so crossing
    // from one to the next doesn't interrupt it. This needs the tube being left to be out of the
    // touched tubes already, or it would count itself.
    if (isSteepSection ? !tube->isBooster && tube->isDownwardStartOrEnd : IsBoostTube(tube) && !IsOnAnyBoostTube()) {
        ForceStopBoosting();
    } else if (tube->isBrake) {
        lockSpeed = false;
        ForceStopSlow();
    }
}

// Sharks.

void CharController::StartBotSharkRide(float multiplier) {
    if (IsPlayer() || IsBotSharkRiding) return;
    // Done before the riding flag is set; from then on Boost and Accelerate refuse this bot until
    // the ride ends.
    if (charInteractionStatus == CharInteractionStatus::Boosting) ForceStopBoosting();
    else StopSpeedChange();
    BotSharkSpeedMultiplier = multiplier;
    IsBotSharkRiding = SharkModeEnabled = true;
    // Lets the first push through at once, whatever the race time.
    _botSharkNextPushTime = -Infinity;
}

// A successful call uses up the push. With a cooldown of 2 at time 10, calls before 12 fail and
// one at exactly 12 succeeds.
bool CharController::TryUseBotSharkPush(float cooldown) {
    const float now = RaceDeterminism::Time();
    if (!IsBotSharkRiding || now < _botSharkNextPushTime) return false;
    _botSharkNextPushTime = now + cooldown;
    return true;
}

// Without the check, a call for a rider that isn't on such a ride would switch off the player's
// shark mode.
void CharController::EndBotSharkRide() {
    if (!IsBotSharkRiding) return;
    IsBotSharkRiding = SharkModeEnabled = false;
    BotSharkSpeedMultiplier = 1;
}

// Returns whether the rider is out of shark mode. The player's is only ended here when gauge
// activation is on; otherwise it stays and the answer is false.
bool CharController::TryEndSharkModeAtTrackEnd() {
    if (!SharkModeEnabled) return true;
    if (IsBotSharkRiding) {
        EndBotSharkRide();
        return true;
    }
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!IsPlayer() || !player || !PowerUpsManager::IsGaugeActivationEnabled()) return false;
    player->ResetSharkMode();
    // Read again rather than assumed, so the answer reflects what the reset really did.
    return !SharkModeEnabled;
}

}  // namespace flumeway
