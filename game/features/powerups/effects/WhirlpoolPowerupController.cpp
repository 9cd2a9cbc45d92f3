#include "game/features/powerups/effects/WhirlpoolPowerupController.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/effects/FreezeController.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

FIELDS(WhirlpoolPowerupController::SettingsClass, duration, RotationDuration, WhirlpoolPrefab)
FIELDS(WhirlpoolPowerupController, Settings)

Routine WhirlpoolPowerupController::Run() {
    isDisabled = false;
    PowerUpsManager::Instance()->ActivateRoulette(PowerUpType::None, Settings.duration);
    co_await RaceDeterminism::WaitSeconds(PowerUpView::HybridMetaEffectDelay());
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
        bot->StartWhirlpool(Settings.WhirlpoolPrefab, Settings.RotationDuration);
    co_await RaceDeterminism::WaitSeconds(Settings.duration);
    DisablePowerUp();
}

void WhirlpoolPowerupController::DisablePowerUp() {
    if (!TryDisable()) return;
    run.Stop();
    FreezeController::ThawAllRivals();
}

}  // namespace flumeway
