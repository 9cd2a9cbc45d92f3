// What happens to a rider that others push or that hits something.
#include "game/features/powerups/PowerUpsManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/track/ObstacleController.h"
#include "game/race/track/PendulumObstacleController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr int ObstacleHitSpinTurns = 2;
constexpr float ObstacleHitSpinDuration = 1;

bool IsShieldOn() {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Registered();
    return powers && powers->isShieldOn;
}

}  // namespace

void CharController::BumpToRight(float bumpForce, Racer bumper, bool canKnockOut) {
    riderBumps.Bump({.bumper = bumper, .toRight = true, .force = bumpForce, .canKnockOut = canKnockOut});
}

void CharController::BumpToLeft(float bumpForce, Racer bumper, bool canKnockOut) {
    riderBumps.Bump({.bumper = bumper, .toRight = false, .force = bumpForce, .canKnockOut = canKnockOut});
}

void CharController::PendulumTriggered(SceneObject& touched) {
    constexpr float Force = 20;
    const Ref<PendulumObstacleController> pendulum = touched.FindAbove<PendulumObstacleController>();
    if (!pendulum) return;
    if (pendulum->angle > 0) BumpToLeftByPendulum(Force);
    else BumpToRightByPendulum(Force);
}

void CharController::JumpFromBump() {
    if (SharkModeEnabled() || !IsOnTube()) return;
    SetCharacterStatus(CharacterStatus::ControlJumped);
    Jump(!Bumper(), false);
}

void CharController::BumpStopControl() {
    Tell(disableControlCallback);
    Tell(enableControlCallback);
}

void CharController::Impact() { Tell(impactCallback); }

void CharController::KillByPlayer() {
    if (!CharacterAlive()) return;
    const Ref<PlayerController> player = PlayerController::Registered();
    if (player && player->characterController) {
        riderBumps.Remember(player->characterController);
        player->characterController->KilledSomeone(this);
    }
    Tell(mGameOverTriggeredCallback);
}

void CharController::KilledSomeone(Racer deadChar) {
    const Ref<PlayerController> player = PlayerController::Registered();
    if (IsPlayer() && SharkModeEnabled() && player) ++player->killsWhileShark;
    ++tally.killedAmount;
    if (killedCallback) killedCallback(dynamic_cast<BotCharController*>(deadChar.Get()));
}

// Obstacles.

void CharController::ObstacleTriggered(Transform obstacle) {
    if (!CharacterAlive()) return;
    riderBumps.Forget();
    if (const Ref<ObstacleController> hitObstacle = obstacle ? obstacle->FindAbove<ObstacleController>() : nullptr)
        hitObstacle->BreakObstacle(charRigidContainer);
    const bool isBoosting = IsBoosting(), isShielded = IsPlayer() && IsShieldOn();
    if (!isBoosting && !isShielded) charVisualController->HitObstacle();
    if (SharkModeEnabled()) return;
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
    if (!CharacterAlive() || (IsPlayer() && IsShieldOn())) return;
    charVisualController->HitObstacle();
    charVisualController->SpinOnObstacleHit(ObstacleHitSpinTurns, ObstacleHitSpinDuration);
}

}  // namespace flumeway
