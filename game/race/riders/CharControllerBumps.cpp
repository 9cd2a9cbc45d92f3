// What happens to a rider that others push or that hits something.
#include "engine/core/Time.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/race/riders/BotCharController.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/DotsRaceSimulation.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/ObstacleController.h"
#include "game/race/track/PendulumObstacleController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float RimRotation = 90;
constexpr int ObstacleHitSpinTurns = 2;
constexpr float ObstacleHitSpinDuration = 1;

bool IsShieldOn() {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Registered();
    return powers && powers->isShieldOn;
}

}  // namespace

// Without a bumper it was a thing: that is always strong enough to throw the rider off.
void CharController::BumpBy(Racer bumper, bool toRight, float force, bool canKnockOut) {
    lastBumpedTime = RaceDeterminism::Time();
    if (bumper) {
        bumperChar = bumper;
        if (canKnockOut) SetCollPosition(*bumper);
    }
    if (charInteractionStatus == CharInteractionStatus::Boosting) ForceStopBoosting();
    SetCharacterInteractionStatus(toRight ? CharInteractionStatus::BumpedToRight : CharInteractionStatus::BumpedToLeft);
    StopBump();
    if (Owner().IsActiveInTree()) StartBump(toRight, force, canKnockOut);
}

void CharController::PendulumTriggered(SceneObject& touched) {
    constexpr float Force = 20;
    const Ref<PendulumObstacleController> pendulum = touched.FindAbove<PendulumObstacleController>();
    if (pendulum) BumpBy(nullptr, !(pendulum->angle > 0), Force, true);
}

// Rolls the rider away from the bumper until their bodies are apart. The roll is computed, nothing is moved.
void CharController::SetCollPosition(const CharController& bumper) {
    constexpr float StepDegrees = 0.2f, Apart = 1.5f;
    constexpr int MaxSteps = 1801;
    const float radii = charRigidController->GetCharRadius() + bumper.charRigidController->GetCharRadius();
    const Vector3 other = bumper.charRigidContainer->Position(), way = charRigidContainer->Position() - other;
    const float step = Angle(way, charRigidContainer->Right()) < 90 ? StepDegrees : -StepDegrees;
    const Vector3 axis = charControlGo->Position(), angles = charControlGo->Euler();
    const float radius = charVisualControlR.Length();
    for (int i = 1; i <= MaxSteps; ++i) {
        const float roll = angles.z + step * float(i);
        const Vector3 visual = axis - Quaternion::Euler(angles.x, angles.y, roll) * Vector3::Up() * radius;
        if (Distance(visual, other) <= Apart * radii) continue;
        currRot = DeltaAngle(0, roll);
        if (controlFeedbackCallback) controlFeedbackCallback(currRot);
        return;
    }
}

// A bot's bump is stepped with those of all bots, the player's by a routine.
void CharController::StartBump(bool toRight, float force, bool canKnockOut) {
    _dotsBump = {.Started = !IsPlayer()};
    if (!IsOnTube() || IsOnClosedTube()) return SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    Tell(disableControlCallback);
    const bool byPlayer = bumperChar && bumperChar->IsPlayer();
    (byPlayer ? *bumperChar : *this).charRigidController->BumpSpark(charRigidContainer->Position());
    charRigidController->BumpTrail();
    const Ref<CharsIteractionManager> rules = CharsIteractionManager::Registered();
    _dotsBump = {.Active = true,
                 .Started = !IsPlayer(),
                 .Force = force,
                 .Decrease = rules ? rules->BumpForceDecreasingK : 0,
                 .Direction = toRight ? 1.0f : -1.0f};
    if (IsPlayer()) {
        const float limit = SoftBumpLimit::Get(GetCurrentRotation(), _dotsBump.Direction);
        bumpingRoutineC = StartRoutine(BumpingRoutine(canKnockOut ? Infinity : limit));
    } else {
        DotsBumpPass(Infinity);
        DotsRaceSimulation::AddBotReactions(this);
    }
}

Routine CharController::BumpingRoutine(float limit) {
    while (_dotsBump.Active) {
        DotsBumpPass(limit);
        co_await NextPhysicsStep();
    }
}

void CharController::DotsBumpPass(float limit) {
    if (_dotsBump.Force <= 0 || !IsOnTube() || IsOnClosedTube()) {
        _dotsBump.Active = false;
        charRigidController->StopBumpTrail();
        SetCharacterInteractionStatus(CharInteractionStatus::Normal);
        return Tell(enableControlCallback);
    }
    _dotsBump.Force -= _dotsBump.Decrease * Time::FixedStep();
    const float pushed = GetCurrentRotation() + _dotsBump.Force * _dotsBump.Direction;
    const float roll = SoftBumpLimit::Clamp(pushed, _dotsBump.Direction, limit);
    if (roll != pushed) _dotsBump.Force = 0;
    SetCurrentRotation(roll);
    if (AbsRotation <= RimRotation) return;
    const float direction = _dotsBump.Direction;
    _dotsBump.Force = 0;
    JumpFromBump();
    if (!IsPlayer()) AddBumpForce(direction);
}

void CharController::StopBump() {
    if (!_dotsBump.Active) return;
    bumpingRoutineC.Stop();
    _dotsBump = {};
    charRigidController->StopBumpTrail();
}

void CharController::AddBumpForce(float direction) {
    constexpr float Impulse = 7.5f;
    Body().AddForce((charRigidContainer->Right() * direction + charRigidContainer->Up()).Normalized() * Impulse,
                    CharacterBody::Impulse);
}

void CharController::JumpFromBump() {
    if (SharkModeEnabled || !IsOnTube()) return;
    SetCharacterStatus(CharacterStatus::ControlJumped);
    Jump(!bumperChar, false);
}

void CharController::BumpStopControl() {
    Tell(disableControlCallback);
    Tell(enableControlCallback);
}

void CharController::Impact() { Tell(impactCallback); }

void CharController::KillByPlayer() {
    if (!CharacterAlive) return;
    const Ref<PlayerController> player = PlayerController::Registered();
    if (player && player->characterController) {
        bumperChar = player->characterController;
        lastBumpedTime = RaceDeterminism::Time();
        bumperChar->KilledSomeone(this);
    }
    Tell(mGameOverTriggeredCallback);
}

void CharController::KilledSomeone(Racer deadChar) {
    const Ref<PlayerController> player = PlayerController::Registered();
    if (IsPlayer() && SharkModeEnabled && player) ++player->killsWhileShark;
    ++killedAmount;
    if (killedCallback) killedCallback(dynamic_cast<BotCharController*>(deadChar.Get()));
}

// Obstacles.

void CharController::ObstacleTriggered(Transform obstacle) {
    if (!CharacterAlive) return;
    bumperChar = nullptr;
    if (const Ref<ObstacleController> hitObstacle = obstacle ? obstacle->FindAbove<ObstacleController>() : nullptr)
        hitObstacle->BreakObstacle(charRigidContainer);
    const bool isBoosting = charInteractionStatus == CharInteractionStatus::Boosting,
               isShielded = IsPlayer() && IsShieldOn();
    if (!isBoosting && !isShielded) charVisualController->HitObstacle();
    if (SharkModeEnabled) return;
    if (isBoosting) {
        ForceStopBoosting();
        Brake(false, 0.2f, 1);
    } else {
        if (!isShielded) charVisualController->SpinOnObstacleHit(ObstacleHitSpinTurns, ObstacleHitSpinDuration);
        BrakeFromObstacle();
        if (!IsOnTube()) _reapplyCollisionBrakeOnLand = true;
    }
    HitObstacle.Raise();
}

void CharController::BrakeFromObstacle() {
    constexpr float ObstacleHitBrakeMultiply = 1.5f, ObstacleHitBrakeDurationMultiply = 2;
    Brake(false, ObstacleHitBrakeMultiply, ObstacleHitBrakeDurationMultiply);
}

void CharController::PlayAirObstacleSpin() {
    if (!CharacterAlive || (IsPlayer() && IsShieldOn())) return;
    charVisualController->HitObstacle();
    charVisualController->SpinOnObstacleHit(ObstacleHitSpinTurns, ObstacleHitSpinDuration);
}

// Beaten in a closed tube, where nobody can be pushed off.

void CharController::DefeatSpinOnClosedTube(Racer killer) {
    if (!CharacterAlive || !Owner().IsActiveInTree() || closedTubeDefeatRoutineC.IsRunning()) return;
    bumperChar = killer;
    lastBumpedTime = RaceDeterminism::Time();
    closedTubeDefeatRoutineC = StartRoutine(DefeatSpinOnClosedTubeRoutine());
}

Routine CharController::DefeatSpinOnClosedTubeRoutine() {
    constexpr float ClosedTubeDefeatSpinDegreesPerSecond = 720, ClosedTubeDefeatSpeedDecayPerSecond = 2,
                    ClosedTubeDefeatMinDuration = 0.3f, ClosedTubeDefeatMaxDuration = 4;
    Tell(disableControlCallback);
    if (charInteractionStatus == CharInteractionStatus::Boosting) ForceStopBoosting();
    StopSpeedChange();
    charRigidController->BumpTrail();
    const float start = RaceDeterminism::Time(), direction = GetCurrentRotation() >= 0 ? 1.0f : -1.0f;
    float angle = GetCurrentRotation();
    while (CharacterAlive && Owner().IsActiveInTree() && IsOnTube() && IsOnClosedTube()) {
        const float step = Time::FixedStep(), passed = RaceDeterminism::Time() - start;
        angle = Repeat(angle + direction * ClosedTubeDefeatSpinDegreesPerSecond * step + 180, 360) - 180;
        SetCurrentRotation(angle);
        speedMultiplier = Max(0.0f, speedMultiplier - ClosedTubeDefeatSpeedDecayPerSecond * step);
        RefreshFollowSpeed();
        lastBumpedTime = RaceDeterminism::Time();
        if (passed >= ClosedTubeDefeatMaxDuration ||
            (passed >= ClosedTubeDefeatMinDuration && !IsVisibleByGameCamera()))
            break;
        co_await NextPhysicsStep();
    }
    charRigidController->StopBumpTrail();
    speedMultiplier = 1;
    if (CharacterAlive && Owner().IsActiveInTree()) JumpFromBump();
}

}  // namespace flumeway
