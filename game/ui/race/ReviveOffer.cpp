#include "game/ui/race/ReviveOffer.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/GemReviveManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/LevelManager.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/loading/LoadingView.h"

namespace flumeway {

using namespace engine;

namespace {

const NewFTUERemoteConfig& FirstRaces() { return FeatureManager::Configuration().NewFTUEConfig.Config(); }
const GemReviveRemoteConfiguration& Gems() { return FeatureManager::Configuration().GemRevive.Config(); }
bool IsRevived() { return GemReviveManager::Instance()->NumberOfReviveUsed() > 0; }

// The first races are not to be lost.
bool IsFreeRace() {
    return LevelManager::IsNormalMode() && RaceManager::Instance()->raceNumber < FirstRaces().FreeReviveRaceCount;
}

void LeaveRace() {
    if (!FeatureManager::Configuration().PlayAgainModeConfig) return EliminationRaceManager::TransitionToMainMenu();
    EliminationRaceManager::Instance()->NextLevel();
    LevelManager::Instance()->SetLevelLoaded(false);
    const auto playOn = [] {
        EliminationRaceManager::LeaveToMainMenu();
        // Only once the next track stands: before that the countdown would run under the cover, and without a ring.
        GameManager::Instance()->GameStartFromMainMenuBtn();
    };
    LoadingView::Show(playOn, &GameManager::IsMainMenuTransitionFinished, true, true, "OnAddShown");
}

}  // namespace

ReviveOffer::Way ReviveOffer::Begin() {
    Reopen();
    if (LevelManager::IsNormalMode()) BotManager::Instance()->PauseBots(true);
    _autoReviveActive = FirstRaces().AutoReviveEnabled && IsFreeRace();
    if (_autoReviveActive || (IsFreeRace() && !IsRevived())) {
        AnalyticsController::TrackFreeReviveShown();
        return _autoReviveActive ? Way::Automatic : Way::Free;
    }
    return PaidWay(false);
}

ReviveOffer::Way ReviveOffer::PaidWay(bool afterLostVideo) {
    if (!FeatureManager::Configuration().GemRevive) return Way::Video;
    const bool canWatch = !afterLostVideo && !AdsController::Instance()->IsAnswerMissing();
    if (canWatch && !Gems().ReplaceFirstRV && !IsRevived()) return Way::Video;
    AnalyticsController::TrackGemReviveShown();
    return Way::Gems;
}

void ReviveOffer::Reopen() { _reviveTriggered = _exitTriggered = false; }

int ReviveOffer::LostCoins() {
    const Ref<ScoreManager> scores = ScoreManager::Registered();
    return scores ? int(scores->PlayerRacePositionBonusCoins(true)) : 0;
}
int ReviveOffer::GemCost() { return GemReviveManager::Instance()->GetGemCost(); }
float ReviveOffer::Seconds(Way way) {
    if (way == Way::Automatic) return FirstRaces().DeathPauseDuration;
    return FeatureManager::Configuration().HybridMeta.Config().ReviveCountDownDuration;
}

void ReviveOffer::TakeFree() {
    if (std::exchange(_reviveTriggered, true)) return;
    AnalyticsController::TrackFreeReviveUsed();
    GameManager::Instance()->DoRevive(true, true);
}

void ReviveOffer::TakeBehindCover(std::function<void()> onRevived) {
    if (std::exchange(_reviveTriggered, true)) return;
    _autoReviveActive = false;
    const auto _autoReviveReady = std::make_shared<bool>(false);
    const auto revive = [=] {
        AnalyticsController::TrackFreeReviveUsed();
        GameManager::Instance()->DoRevive(false, false);
        onRevived();
        *_autoReviveReady = true;
    };
    const auto isReady = [=] { return *_autoReviveReady; };
    LoadingView::Show(revive, isReady, true, true, "TriggerReviveWithLoading");
}

bool ReviveOffer::TakeVideo() {
    if (std::exchange(_reviveTriggered, true)) return true;
    _autoReviveActive = false;
    return GameManager::Instance()->ReviveRequested();
}

bool ReviveOffer::TakeGems() {
    if (_reviveTriggered) return true;
    const Ref<CurrencyManager> currencies = CurrencyManager::Instance();
    const Ref<GemReviveManager> revives = GemReviveManager::Instance();
    const int cost = revives->GetGemCost();
    if (!currencies->IsEnoughBalance(CurrencyType::Gems, cost)) return false;
    _reviveTriggered = true;
    _autoReviveActive = false;
    currencies->RemoveBalance(CurrencyType::Gems, cost, TransactionPlacement::gem_revive);
    AnalyticsController::TrackGemReviveUsed(revives->NumberOfReviveUsed(), revives->NumberOfGemReviveUsed(), cost);
    GameManager::Instance()->DoRevive(true, true);
    return true;
}

bool ReviveOffer::BuyGems(std::function<void(bool)> onEnded) {
    return IAPShopManager::Instance()->Buy(Gems().GemsProductId, std::move(onEnded));
}

void ReviveOffer::Refuse() {
    if (std::exchange(_exitTriggered, true)) return;
    _reviveTriggered = true;
    VictoryScreenReworkManager::Instance()->PayCollectedGold();
    CupRouletteManager::wasCurrentCupFailedOrLeft = true;
    AdsController::Instance()->ShowInterstitial({}, &LeaveRace, false, AnalyticsController::AfterDeath,
                                                AdsController::InterstitialCategory::Fail);
}

}  // namespace flumeway
