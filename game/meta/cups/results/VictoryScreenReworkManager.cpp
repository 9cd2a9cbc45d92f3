#include "game/meta/cups/results/VictoryScreenReworkManager.h"

#include "game/meta/cups/results/VictoryScreenReworkCanvasSetup.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

FIELDS(VictoryScreenReworkManager)

void VictoryScreenReworkManager::OnEnable() {
    Listen(EventBus::OnCountDownStart, &VictoryScreenReworkManager::Clear);
    Listen(EventBus::OnSlingshotPlay, &VictoryScreenReworkManager::Clear);
    Listen(EventBus::OnFinishJumpStart, &VictoryScreenReworkManager::TakePositionGold);
    Listen(EventBus::OnLandedPoolDirectly, &VictoryScreenReworkManager::TakePositionGold);
    Listen(EventBus::OnFinishPosition, &VictoryScreenReworkManager::OnFinishPosition);
    Listen(EventBus::OnVictoryScreenShow, &VictoryScreenReworkManager::OnVictoryScreenShow);
}

void VictoryScreenReworkManager::Clear() {
    earnedKillGold = earnedGlideGold = earnedLandingGold = earnedPositionGold = collectedGold = 0;
}

void VictoryScreenReworkManager::TakePositionGold() {
    if (PlayerController::Instance()->CurrentRacePosition >= 0)
        earnedPositionGold = ScoreManager::Instance()->GetRaceCoins();
}

void VictoryScreenReworkManager::PayCollectedGold(engine::Ref<engine::SceneObject> origin) {
    if (const int coins = std::exchange(collectedGold, 0); coins > 0 && LevelManager::IsNormalMode())
        CurrencyManager::Instance()->AddBalance(CurrencyType::Coins, coins, TransactionPlacement::level_end, origin);
}

void VictoryScreenReworkManager::OnVictoryScreenShow() {
    if (registeredCanvas) registeredCanvas->OnVictoryScreenShow();
}
void VictoryScreenReworkManager::CreateCanvas() { registeredCanvas->FetchCanvasInformation(); }
void VictoryScreenReworkManager::CollectAndContinue() {
    if (registeredCanvas) registeredCanvas->OnCollectAndContinueButtonPressed();
}

}  // namespace flumeway
