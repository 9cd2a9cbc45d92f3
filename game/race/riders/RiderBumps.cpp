/*
 * Rolls a pushed rider around the slide until the push fades, meets its limit or carries it over
 * the rim, and spins one that is beaten in a closed tube. Bump notes who pushed, ends the running
 * push and hands over to StartBump; from there DotsBumpPass does each step, called by a routine or
 * by the race simulation. Both the push and the spin end a ride through JumpFromBump, which reads
 * the remembered bumper to decide who is credited.
 */
#include "game/race/riders/RiderBumps.h"

#include "engine/core/Time.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/RiderDuties.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float BumperMemorySeconds = 1;

}  // namespace

// Who did it.

void RiderBumps::Remember(Racer bumper) {
    bumperChar = bumper;
    lastBumpedTime = RaceDeterminism::Time();
}

// Without this a rider that falls by its own fault much later would still be charged to the last
// one who touched it, as JumpFromBump asks only whether a bumper is set.
void RiderBumps::ForgetOldBumper() {
    if (bumperChar && RaceDeterminism::Time() - lastBumpedTime > BumperMemorySeconds) Forget();
}

bool RiderBumps::WasJustBumpedByPlayer() const {
    return bumperChar && bumperChar->IsPlayer() && RaceDeterminism::Time() - lastBumpedTime < BumperMemorySeconds;
}

// The push.

void RiderBumps::Bump(const Push& push) {
    // A thing has no bumper, so the racer already remembered stays and gets a fresh second: pushed
    // by a rival at 10.0 and by a pendulum at 10.8, the rider counts as the rival's until 11.8.
    Remember(push.bumper ? push.bumper : bumperChar);
    if (push.bumper && push.canKnockOut) SetCollPosition(*push.bumper);
    if (rider.IsBoosting()) duties.boosts.ForceStopBoosting();
    rider.SetCharacterInteractionStatus(push.toRight ? CharInteractionStatus::BumpedToRight
                                                     : CharInteractionStatus::BumpedToLeft);
    StopBump();
    if (rider.Owner().IsActiveInTree()) StartBump(push.toRight, push.force, push.canKnockOut);
}

// Rolls the rider away from the bumper until their bodies are apart. The roll is computed, nothing is moved.
void RiderBumps::SetCollPosition(const CharController& bumper) {
    // Tries rolls 0.2 degrees apart, going to the side of the bumper on which the rider already
    // is. 1801 steps make 360.2 degrees, one full turn; if no roll is far enough, nothing changes.
    // With radii of 0.5 each, the bodies are apart beyond 1.5. The owner is told the new roll
    // because it did not come from its steering.
    constexpr float StepDegrees = 0.2f, Apart = 1.5f;
    constexpr int MaxSteps = 1801;
    const float radii = rider.charRigidController->GetCharRadius() + bumper.charRigidController->GetCharRadius();
    const Vector3 other = bumper.charRigidContainer->Position(), way = rider.charRigidContainer->Position() - other;
    const float step = Angle(way, rider.charRigidContainer->Right()) < 90 ? StepDegrees : -StepDegrees;
    const Vector3 axis = rider.charControlGo->Position(), angles = rider.charControlGo->Euler();
    const float radius = duties.pose.FromControl().Length();
    for (int i = 1; i <= MaxSteps; ++i) {
        const float roll = angles.z + step * float(i);
        const Vector3 visual = axis - Quaternion::Euler(angles.x, angles.y, roll) * Vector3::Up() * radius;
        if (Distance(visual, other) <= Apart * radii) continue;
        duties.pose.PushRotation(DeltaAngle(0, roll));
        return duties.owner.ControlFeedback.Raise(duties.pose.currRot());
    }
}

void RiderBumps::StartBump(bool toRight, float force, bool canKnockOut) {
    _dotsBump = {.Started = rider.UsesDotsReactions()};
    if (!rider.IsOnTube() || rider.IsOnClosedTube())
        return rider.SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    duties.owner.DisableControl.Raise();
    const bool byPlayer = bumperChar && bumperChar->IsPlayer();
    (byPlayer ? *bumperChar : rider).charRigidController->BumpSpark(rider.charRigidContainer->Position());
    rider.charRigidController->BumpTrail();
    const Ref<CharsIteractionManager> rules = CharsIteractionManager::Registered();
    _dotsBump = {.Active = true,
                 .Started = rider.UsesDotsReactions(),
                 .Force = force,
                 .Decrease = rules ? rules->BumpForceDecreasingK : 0,
                 .Direction = toRight ? 1.0f : -1.0f};
    if (rider.UsesDotsReactions()) {
        DotsBumpPass();
        DotsRaceSimulation::AddBotReactions(&rider);
    } else {
        // The limit depends on where the push begins: for a push to the right it is 75 from a roll
        // of 20, 80 from 80 and 85 from 88. A push that may knock out has none.
        const float limit = SoftBumpLimit::Get(duties.pose.GetCurrentRotation(), _dotsBump.Direction);
        bumpingRoutineC = rider.StartRoutine(BumpingRoutine(canKnockOut ? Infinity : limit));
    }
}

Routine RiderBumps::BumpingRoutine(float limit) {
    while (_dotsBump.Active) {
        DotsBumpPass(limit);
        co_await NextPhysicsStep();
    }
}

void RiderBumps::DotsBumpPass(float limit) {
    if (_dotsBump.Force <= 0 || !rider.IsOnTube() || rider.IsOnClosedTube()) {
        _dotsBump.Active = false;
        rider.charRigidController->StopBumpTrail();
        rider.SetCharacterInteractionStatus(CharInteractionStatus::Normal);
        return duties.owner.EnableControl.Raise();
    }
    // With a roll of 74, force 3, a decrease of 10 and steps of 0.02 s, the force drops to 2.8 and
    // the roll would be 76.8; a limit of 75 holds it there, and the next step ends the push.
    _dotsBump.Force -= _dotsBump.Decrease * Time::FixedStep();
    const float pushed = duties.pose.GetCurrentRotation() + _dotsBump.Force * _dotsBump.Direction;
    const float roll = SoftBumpLimit::Clamp(pushed, _dotsBump.Direction, limit);
    if (roll != pushed) _dotsBump.Force = 0;
    duties.pose.SetCurrentRotation(roll);
    if (duties.pose.AbsRotation() <= RiderPose::RimRotation) return;
    // Kept aside because the take-off calls StopBump, which clears the whole record: read
    // afterwards, the direction would be 0 and the bot would be thrown straight up. If the jump is
    // refused, the zero force ends the push in the next step.
    const float direction = _dotsBump.Direction;
    _dotsBump.Force = 0;
    duties.jumps.JumpFromBump();
    if (!rider.IsPlayer()) AddBumpForce(direction);
}

void RiderBumps::StopBump() {
    if (!_dotsBump.Active) return;
    bumpingRoutineC.Stop();
    _dotsBump = {};
    rider.charRigidController->StopBumpTrail();
}

void RiderBumps::AddBumpForce(float bumpDir) {
    constexpr float Impulse = 7.5f;
    const SceneObject& body = *rider.charRigidContainer;
    rider.charRigidController->Body().AddForce((body.Right() * bumpDir + body.Up()).Normalized() * Impulse,
                                               CharacterBody::Impulse);
}

// The defeat in a closed tube.

void RiderBumps::DefeatSpinOnClosedTube(Racer killer) {
    if (!rider.CharacterAlive() || !rider.Owner().IsActiveInTree() || closedTubeDefeatRoutineC.IsRunning()) return;
    Remember(killer);
    closedTubeDefeatRoutineC = rider.StartRoutine(DefeatSpinOnClosedTubeRoutine());
}

Routine RiderBumps::DefeatSpinOnClosedTubeRoutine() {
    constexpr float ClosedTubeDefeatSpinDegreesPerSecond = 720, ClosedTubeDefeatSpeedDecayPerSecond = 2,
                    ClosedTubeDefeatMinDuration = 0.3f, ClosedTubeDefeatMaxDuration = 4;
    duties.owner.DisableControl.Raise();
    if (rider.IsBoosting()) duties.boosts.ForceStopBoosting();
    duties.speed.StopSpeedChange();
    rider.charRigidController->BumpTrail();
    // The side is chosen once. The roll goes from 180 to -180 on the way round, so asking for its
    // sign in each step would turn the spin back.
    const float start = RaceDeterminism::Time(), direction = duties.pose.GetCurrentRotation() >= 0 ? 1.0f : -1.0f;
    float angle = duties.pose.GetCurrentRotation();
    while (rider.CharacterAlive() && rider.Owner().IsActiveInTree() && rider.IsOnTube() && rider.IsOnClosedTube()) {
        const float step = Time::FixedStep(), passed = RaceDeterminism::Time() - start;
        angle = Repeat(angle + direction * ClosedTubeDefeatSpinDegreesPerSecond * step + 180, 360) - 180;
        duties.pose.SetCurrentRotation(angle);
        duties.speed.Fade(ClosedTubeDefeatSpeedDecayPerSecond * step);
        // The spin can last 4 seconds but a bumper is forgotten after one, so the killer is
        // remembered anew in each step until the jump below.
        Remember(bumperChar);
        if (passed >= ClosedTubeDefeatMaxDuration ||
            (passed >= ClosedTubeDefeatMinDuration && !rider.IsVisibleByGameCamera()))
            break;
        co_await NextPhysicsStep();
    }
    rider.charRigidController->StopBumpTrail();
    duties.speed.EndFade();
    if (rider.CharacterAlive() && rider.Owner().IsActiveInTree()) duties.jumps.JumpFromBump();
}

}  // namespace flumeway
