// What a rider leaves to its duties.
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/RiderDuties.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

// Forwards the rider's public calls to the duty that owns the matter: callbacks to the owner list,
// roll to the pose, then speed, boosts, shark ride, bumps, jumps, flights, landing and tube
// contacts. Little is decided here beyond lower limits on copied speeds and which source answers a
// question. The duties share one RiderDuties object, which holds the rider itself and its tally.
// It is built after the base classes but before any derived rider exists, so a duty must not call
// the rider's virtual methods while it is being constructed.
CharController::CharController() : duties(std::make_unique<RiderDuties>(*this, tally)) {}
// Defined here and not in the header, because unique_ptr needs the complete RiderDuties to delete
// it and the header only declares that type.
CharController::~CharController() = default;

// What its owner is told.

void CharController::SetDisableControlCallback(DisableControlCallback callback) {
    // The callback arrives by value and is moved on, so whatever it captured is handed over
    // without a second copy. The other setters do the same.
    RiderCallbacks::Set(duties->owner.DisableControl, std::move(callback));
}
void CharController::SetEnableControlCallback(EnableControlCallback callback) {
    RiderCallbacks::Set(duties->owner.EnableControl, std::move(callback));
}
void CharController::SetImpactCallback(ImpactCallback callback) {
    RiderCallbacks::Set(duties->owner.Impact, std::move(callback));
}
void CharController::SetFinishJumpCallback(FinishJumpCallback callback) {
    // Raised by the private FinishJump after the status has changed but before the jump itself, so
    // the callback still finds the rider's speed from before the leap.
    RiderCallbacks::Set(duties->owner.FinishJump, std::move(callback));
}
void CharController::SetLandedCallback(LandedCallback callback) {
    RiderCallbacks::Set(duties->owner.Landed, std::move(callback));
}
void CharController::SetJumpedCallback(JumpedCallback callback) {
    RiderCallbacks::Set(duties->owner.Jumped, std::move(callback));
}
void CharController::SetKilledCallback(KilledCallback callback) {
    // The argument is the beaten bot, or null if the beaten rider was no bot.
    RiderCallbacks::Set(duties->owner.Killed, std::move(callback));
}
void CharController::SetControlFeedback(ControlFeedbackCallback callback) {
    RiderCallbacks::Set(duties->owner.ControlFeedback, std::move(callback));
}
void CharController::SetGameOverTriggeredCallback(GameOverTriggeredCallback callback) {
    // KillByPlayer raises this after the kill has been credited, so the callback can already ask
    // BumperChar who did it.
    RiderCallbacks::Set(duties->owner.GameOverTriggered, std::move(callback));
}

// Pose and steering.

Vector3 CharController::velocity() const { return duties->pose.velocity; }
float CharController::GetCurrentRotation() const { return duties->pose.GetCurrentRotation(); }
float CharController::currRot() const { return duties->pose.currRot(); }
float CharController::AbsRotation() const { return duties->pose.AbsRotation(); }
void CharController::SetCurrentRotation(float rot) { duties->pose.SetCurrentRotation(rot); }
void CharController::SnapControlRoll(float rot) { duties->pose.SnapControlRoll(rot); }
bool CharController::IsOnWater() const { return duties->pose.IsOnWater(); }
void CharController::RotateGlider(float xRot) { duties->air.RotateGlider(xRot); }
bool CharController::isGliderOpened() const { return duties->air.IsGliderOpened(); }
CharRidingStatus CharController::charRidingStatus() const { return duties->air.charRidingStatus(); }
void CharController::ReadDotsRiderInputs(SlideRider& rider, bool readTransforms) {
    duties->pose.ReadDotsRiderInputs(rider, readTransforms);
}

// Speed.

float CharController::CurrentSpeed() const { return duties->speed.ComputeTotalSpeed(true); }
// Differs from CurrentSpeed only in the flag. While PowerTierBotsIgnoreSpeed is false, both ask
// for the same sum; when it is true, the flag turns false and a rider that copies this one may get
// another speed than this one rides at.
float CharController::GetBotCopySpeed() const { return duties->speed.ComputeTotalSpeed(!PowerTierBotsIgnoreSpeed); }
float CharController::DefaultSpeed() const { return duties->speed.DefaultSpeed(); }
float CharController::RaceSpeed() const { return duties->speed.RaceSpeed(); }
void CharController::SetSpeed(float deltaSpeed) { duties->speed.SetSpeed(deltaSpeed); }
void CharController::SetDefaultSpeed(float speed) { duties->speed.SetDefaultSpeed(speed); }
void CharController::SetRaceSpeed(float speedValue) { duties->speed.SetRaceSpeed(speedValue); }
void CharController::SetDifficultySpeed(float speed) { duties->speed.SetDifficultySpeed(speed); }
void CharController::SetPowerTierSpeed(float speedBonus, float sharkSpeedBonus, float boostMultiplier) {
    duties->speed.SetPowerTierSpeed(speedBonus, sharkSpeedBonus, boostMultiplier);
}
void CharController::RefreshFollowSpeed() { duties->speed.Push(); }
// Takes the source's copy speed, not its CurrentSpeed, and pushes it in place of this rider's own
// sum. Unlike the two variants below, it sets no lower limit here.
void CharController::CopySpeed(const CharController& source) { duties->speed.PushInstead(source.GetBotCopySpeed()); }
void CharController::CopySpeedWithDelta(const CharController& source, float delta) {
    // The limit applies after the delta. A source at 30 with a delta of -5 gives 25, or MinSpeed
    // if that is higher, so a large negative delta cannot stop the follower or send it backwards.
    duties->speed.PushInstead(Max(RiderSpeed::MinSpeed, source.GetBotCopySpeed() + delta));
}
void CharController::CopySpeedScaled(const CharController& source, float multiplier) {
    // Scaled first, limited after: 30 times 0.5 gives 15, and a multiplier of zero ends at
    // MinSpeed.
    duties->speed.PushInstead(Max(RiderSpeed::MinSpeed, source.GetBotCopySpeed() * multiplier));
}

void CharController::Boost(Ref<Component> boosterCollectable, float duration, bool useVFX, bool isStartBoost,
                           bool isPerfectLandingBoost) {
    // A negative duration is passed on as it is; the level's own length is not looked up here.
    duties->boosts.Boost(boosterCollectable, duration, useVFX, isStartBoost, isPerfectLandingBoost);
}
void CharController::WavePowerUpBoost(const Curve& curve, float duration, float maxAcc) {
    duties->boosts.WavePowerUpBoost(curve, duration, maxAcc);
}
void CharController::Accelerate(Racer pusher) { duties->boosts.Accelerate(pusher); }
void CharController::Brake(bool, float brakeMultiply, float durMultiply) {
    duties->boosts.Brake(brakeMultiply, durMultiply);
}
void CharController::StartBotSharkRide(float speedMultiplier) { duties->shark.StartBotSharkRide(speedMultiplier); }
bool CharController::TryUseBotSharkPush(float cooldown) { return duties->shark.TryUseBotSharkPush(cooldown); }
void CharController::EndBotSharkRide() { duties->shark.EndBotSharkRide(); }
bool CharController::IsBotSharkRiding() const { return duties->shark.IsBotSharkRiding(); }
float CharController::BotSharkSpeedMultiplier() const { return duties->shark.BotSharkSpeedMultiplier(); }

// Bumps.

void CharController::BumpToRight(float bumpForce, Racer bumper, bool canKnockOut) {
    // Both directions end in the same Bump and differ only in toRight, so a change to how bumps
    // work belongs there and reaches both sides. Pendulums take calls of their own, since no rider
    // stands behind their push.
    duties->bumps.Bump({.bumper = bumper, .toRight = true, .force = bumpForce, .canKnockOut = canKnockOut});
}
void CharController::BumpToLeft(float bumpForce, Racer bumper, bool canKnockOut) {
    duties->bumps.Bump({.bumper = bumper, .toRight = false, .force = bumpForce, .canKnockOut = canKnockOut});
}
void CharController::DefeatSpinOnClosedTube(Racer killer) { duties->bumps.DefeatSpinOnClosedTube(killer); }
CharController::Racer CharController::BumperChar() const { return duties->bumps.Bumper(); }
bool CharController::HasBumpRoutine() const { return duties->bumps.HasBumpRoutine(); }

// Jumps and flights.

void CharController::JumpFromBump() { duties->jumps.JumpFromBump(); }
void CharController::JumpFromCutTube(Tube nextTube) { duties->jumps.JumpFromCutTube(nextTube); }
bool CharController::ShouldTriggerCutTubeJump(Tube targetTube) const {
    return duties->jumps.ShouldTriggerCutTubeJump(targetTube);
}
// Static, so a segment can be judged without a rider; it therefore cannot depend on any duty's
// state.
bool CharController::IsForcedCutJumpSegment(const Tube& tube) { return RiderJumps::IsForcedCutJumpSegment(tube); }
void CharController::RoofTriggered() { duties->jumps.RoofTriggered(); }
void CharController::JetStreamTriggered() { duties->jumps.JetStreamTriggered(); }
void CharController::ForceControlJump() { duties->jumps.ForceControlJump(); }
void CharController::Slingshot(Vector3 slingshotVelocity, bool enableMagnet) {
    duties->jumps.Slingshot(slingshotVelocity, enableMagnet);
}
bool CharController::WasGameplayJump() const { return duties->jumps.WasGameplayJump(); }

bool CharController::TryGuidedJumpToLane(const TubeList& targetLane) {
    return duties->flights.TryGuidedJumpToLane(targetLane);
}
bool CharController::TryStartAirRescueFlight(float distanceAhead, float speed, float maxSeconds, Ease ease,
                                             std::function<void()> onLanded, float minRaceDistance) {
    // The default onLanded is an empty function, and calling an empty std::function throws, so it
    // has to be tested before it is called at the end of the flight.
    return duties->flights.TryStartAirRescueFlight(distanceAhead, speed, maxSeconds, ease, std::move(onLanded),
                                                   minRaceDistance);
}
// The two kinds of flight are asked separately, so code that must leave both alone has to check
// both.
bool CharController::IsGuidedJumpActive() const { return duties->flights.IsGuidedJumpActive(); }
bool CharController::IsAirRescueFlightActive() const { return duties->flights.IsAirRescueFlightActive(); }

// Contacts and landing.

void CharController::CharacterEnteredTube(Tube tube) { duties->landing.CharacterEnteredTube(tube); }
void CharController::CharacterExitedTube(Tube tube) { duties->landing.CharacterExitedTube(tube); }
void CharController::CheckMissedLanding(Vector3 position) { duties->landing.CheckMissedLanding(position); }
void CharController::BounceOffTubeOuterSide(bool hasContact, Vector3 contactNormal) {
    duties->landing.BounceOffTubeOuterSide(hasContact, contactNormal);
}
void CharController::NearestPositionFound() { duties->landing.NearestPositionFound(); }
void CharController::NearestPositionNotFound() { duties->landing.NearestPositionNotFound(); }
void CharController::ForceLand() { duties->landing.ForceLand(); }
void CharController::ForceEnterTubeBelow() { duties->landing.ForceEnterTubeBelow(); }
void CharController::SetLandAheadPosition(float raceDistance) { duties->landing.SetLandAheadPosition(raceDistance); }
bool CharController::TubeCollisionCheckingEnabled() const { return duties->tubes.TubeCollisionCheckingEnabled; }
// A plain switch: setting it does not look again at tubes the rider already touches.
// ReviveCharacter turns it back on.
void CharController::SetTubeCollisionCheckingEnabled(bool value) { duties->tubes.TubeCollisionCheckingEnabled = value; }
bool CharController::IsCharacterOnTube(TubeType type) const { return duties->tubes.IsCharacterOnTube(type); }
// Goes by contact, so it can be true while GetCurrentTubeType, which goes by the follower's
// spline, names another type.
bool CharController::IsOnClosedTube() const { return IsCharacterOnTube(TubeType::Closed); }
TubeType CharController::GetCurrentTubeType() const {
    // Needs the path follower to be set, as it is read without a check. The answer starts from the
    // spline being followed, so it can be asked of a rider in the air too.
    return duties->tubes.GetCurrentTubeType(pathFollower->CurrentSpline());
}

}  // namespace flumeway
