/*
 * Freezes the rivals for a set time, with the player's freeze wave shown meanwhile. Activate
 * starts Run, which waits out the effect delay, freezes and then ends through DisablePowerUp. The
 * hasFrozen flag tells that last step whether there is anything to thaw.
 */
#include "game/features/powerups/effects/FreezeController.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

FIELDS(FreezeController, freezeObj)

void FreezeController::ThawAllRivals() {
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) bot->Unfreeze();
}

void FreezeController::Activate(CharController& owner) {
    isDisabled = false;
    freezeWave = owner.charRigidController->freezeWaveFXObject;
    StartRoutine(Run());
}

Routine FreezeController::Run() {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Instance();
    powers->ActivateRoulette(PowerUpType::Freeze, powers->GetFreezeTime());
    co_await RaceDeterminism::WaitSeconds(PowerUpView::HybridMetaEffectDelay());
    powers->Freeze();
    freezeWave->SetActive(true);
    hasFrozen = true;
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) bot->StarFreezing(freezeObj);
    co_await RaceDeterminism::WaitSeconds(powers->GetFreezeTime());
    DisablePowerUp();
}

void FreezeController::DisablePowerUp() {
    if (!TryDisable()) return;
    // If the power-up ends during the delay, no rival was frozen by it and none is thawed. The
    // exchange also clears the flag for the next activation.
    if (std::exchange(hasFrozen, false)) ThawAllRivals();
    if (freezeWave) freezeWave->SetActive(false);
    Owner().SetActive(false);
}

}  // namespace flumeway
