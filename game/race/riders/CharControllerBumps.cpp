// What happens to a rider that others push or that hits something.
#include "game/features/powerups/PowerUpsManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/RiderDuties.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/track/ObstacleController.h"
#include "game/race/track/PendulumObstacleController.h"

namespace flumeway {

using namespace engine;

namespace {

// Turns what strikes a rider into pushes, brakes, visuals and callbacks. Pendulum and obstacle
// contacts enter here and are passed to the bumps, boosts and landing duties, while the visual
// controller plays the hit. A knock-out by the player runs through two riders: the victim
// remembers the player's rider as its bumper, that rider counts the kill, and then the victim's
// owner hears that its game is over.
constexpr int ObstacleHitSpinTurns = 2;
constexpr float ObstacleHitSpinDuration = 1;

bool IsShieldOn() {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Registered();
    return powers && powers->isShieldOn;
}

}  // namespace

void CharController::PendulumTriggered(SceneObject& touched) {
    constexpr float Force = 20;
    const Ref<PendulumObstacleController> pendulum = touched.FindAbove<PendulumObstacleController>();
    if (!pendulum) return;
    // The push follows the sign of the swing: an angle of 15 sends the rider left, -15 sends it
    // right, and exactly 0 counts as right.
    if (pendulum->angle > 0) duties->bumps.BumpToLeftByPendulum(Force);
    else duties->bumps.BumpToRightByPendulum(Force);
}

void CharController::BumpStopControl() {
    // Both callbacks are raised within the one call, so the owner is told to drop control and then
    // gets it back at once.
    duties->owner.DisableControl.Raise();
    duties->owner.EnableControl.Raise();
}

void CharController::Impact() { duties->owner.Impact.Raise(); }

void CharController::KillByPlayer() {
    if (!CharacterAlive()) return;
    const Ref<PlayerController> player = PlayerController::Registered();
    if (player && player->characterController) {
        duties->bumps.Remember(player->characterController);
        player->characterController->KilledSomeone(this);
    }
    // Raised even when no player is registered; then nobody is remembered as bumper or credited
    // with the kill.
    duties->owner.GameOverTriggered.Raise();
}

void CharController::KilledSomeone(Racer deadChar) {
    const Ref<PlayerController> player = PlayerController::Registered();
    if (IsPlayer() && SharkModeEnabled() && player) ++player->killsWhileShark;
    ++tally.killedAmount;
    // The cast gives null when the victim is not a bot, so a Killed callback has to expect null.
    duties->owner.Killed.Raise(dynamic_cast<BotCharController*>(deadChar.Get()));
}

// Obstacles.

void CharController::ObstacleTriggered(Transform obstacle) {
    if (!CharacterAlive()) return;
    duties->bumps.Forget();
    if (const Ref<ObstacleController> hitObstacle = obstacle ? obstacle->FindAbove<ObstacleController>() : nullptr)
        hitObstacle->BreakObstacle(charRigidContainer);
    // The shield counts for the player alone. It spares the hit animation and the spin, but not
    // the braking below.
    const bool isBoosting = IsBoosting(), isShielded = IsPlayer() && IsShieldOn();
    if (!isBoosting && !isShielded) charVisualController->HitObstacle();
    // A shark breaks the obstacle and goes on: no brake, no spin, and no HitObstacle event for
    // listeners.
    if (SharkModeEnabled()) return;
    if (isBoosting) {
        duties->boosts.ForceStopBoosting();
        duties->boosts.Brake(0.2f, 1);
    } else {
        if (!isShielded) charVisualController->SpinOnObstacleHit(ObstacleHitSpinTurns, ObstacleHitSpinDuration);
        duties->boosts.BrakeFromObstacle();
        // Hit in the air, the rider also has a brake set for its landing; ReviveCharacter clears
        // it.
        if (!IsOnTube()) duties->landing.BrakeOnLanding(true);
    }
    HitObstacle.Raise();
}

void CharController::PlayAirObstacleSpin() {
    if (!CharacterAlive() || (IsPlayer() && IsShieldOn())) return;
    charVisualController->HitObstacle();
    charVisualController->SpinOnObstacleHit(ObstacleHitSpinTurns, ObstacleHitSpinDuration);
}

}  // namespace flumeway
