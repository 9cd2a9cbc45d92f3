#include "game/race/riders/RiderShark.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/RiderDuties.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

void RiderShark::StartBotSharkRide(float speedMultiplier) {
    if (rider.IsPlayer() || isRiding) return;
    if (rider.IsBoosting()) duties.boosts.ForceStopBoosting();
    else duties.speed.StopSpeedChange();
    multiplier = speedMultiplier;
    isRiding = true;
    rider.SetSharkModeEnabled(true);
    _botSharkNextPushTime = -Infinity;
}

bool RiderShark::TryUseBotSharkPush(float cooldown) {
    const float now = RaceDeterminism::Time();
    if (!isRiding || now < _botSharkNextPushTime) return false;
    _botSharkNextPushTime = now + cooldown;
    return true;
}

void RiderShark::EndBotSharkRide() {
    if (!isRiding) return;
    isRiding = false;
    multiplier = 1;
    rider.SetSharkModeEnabled(false);
}

bool RiderShark::TryEndSharkModeAtTrackEnd() {
    if (!rider.SharkModeEnabled()) return true;
    if (isRiding) {
        EndBotSharkRide();
        return true;
    }
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!rider.IsPlayer() || !player || !PowerUpsManager::IsGaugeActivationEnabled()) return false;
    player->ResetSharkMode();
    return !rider.SharkModeEnabled();
}

}  // namespace flumeway
