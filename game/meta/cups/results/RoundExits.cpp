#include "game/meta/cups/results/RoundExits.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/ServiceRecords.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/missions/leaderboard/WorldwideLeaderboardScreen.h"
#include "game/meta/shop/chests/ChestRoomPopup.h"
#include "game/meta/shop/chests/ChestroomController.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

Task<> ShowLeaderboardAsync(RoundExits::Then then) {
    UIManager::Instance()->Clean();
    const Task<Ref<WorldwideLeaderboardScreen>> opening =
        UIManager::Instance()->OpenScreenAsync<WorldwideLeaderboardScreen>();
    const Ref<WorldwideLeaderboardScreen> screen = co_await opening;
    if (!screen) co_return then();
    RaceManager::Instance()->ApplyWorldwideLeaderboardScore(screen);
    screen->ShowLeaderboard(then);
}

// A stop as something to wait for. When the player leaves it by a way of its own, the wait is cancelled.
Task<> Passed(void (*stop)(RoundExits::Then then)) {
    const Completion<> passed;
    std::shared_ptr<void> lastCaller(nullptr, [passed](void*) { passed.Cancel(); });
    stop([passed, lastCaller = std::move(lastCaller)] { passed.Complete(); });
    co_await passed;
}

EliminationRaceManager& Rounds() { return *EliminationRaceManager::Instance(); }

}  // namespace

void RoundExits::ShowInterstitial(bool isQualified, Then then) {
    using Category = AdsController::InterstitialCategory;
    AdsController::Instance()->ShowInterstitial({}, std::move(then), false, AnalyticsController::BeforeLeaderboard,
                                                isQualified ? Category::Success : Category::Fail);
}

bool RoundExits::IsInterstitialAfterButtonDue() {
    return FeatureManager::Configuration().adsConfig.Config().AdAfterNext &&
           !AdsController::Instance()->IsAdShowPending();
}

void RoundExits::TryShowChestRoom(Then then) {
    const auto& feature = FeatureManager::Configuration().Chestroom;
    const Ref<ChestroomController> chests = ChestroomController::Registered();
    if (!feature || !feature.Config().ShowPopupInsideEliminationRace || !chests ||
        chests->KeysCount() < ChestroomController::MaxKeys)
        return then();
    const auto onOpened = [then](Ref<ChestRoomPopup> popup) {
        if (popup) popup->OverrideCloseAfterRewardsAction(then);
        else then();
    };
    chests->StartRoutine(ChestRoomPopupPresenter::OpenWhenClear(EChestRoomOpenSource::RACE_END, onOpened));
}

void RoundExits::TryShowLeaderBoard(Then then) {
    const HybridMetaRemoteConfiguration& meta = FeatureManager::Configuration().HybridMeta.Config();
    const bool isDue = meta.WorldwideLeaderboardEnabled &&
                       FeatureManager::CurrentLevel() >= meta.WorldwideLeaderboardFirstTimeAppearance &&
                       EliminationRaceManager::Instance()->WasQualifiedForLastCompletedRace();
    if (isDue) ShowLeaderboardAsync(std::move(then));
    else then();
}

Task<> RoundExits::GoOnInCup() {
    co_await Passed(&TryShowChestRoom);
    co_await Passed(&TryShowLeaderBoard);
    if (CupManager::ReturnToMenuAfterEachRace()) EliminationRaceManager::TransitionToMainMenuAfterWin();
    else EliminationRaceManager::LeaveToNextRace();
}

void RoundExits::LeaveCup() {
    CupRouletteManager::wasCurrentCupFailedOrLeft = true;
    EliminationRaceManager::TransitionToMainMenu();
}

// What else a won cup brings, such as a new league or the chest room, has its turn in the menu.
Task<> RoundExits::FinishCupCompleteFlow(bool skipInterstitial, bool awardCardPack) {
    if (!skipInterstitial && IsInterstitialAfterButtonDue())
        co_await Passed([](Then then) { ShowInterstitial(true, std::move(then)); });

    const bool unlocksArea = Rounds().UnlockedNextArea();
    if (unlocksArea) co_await Passed([](Then then) { Rounds().ShowAreaCupUnlockThen(std::move(then)); });
    if (awardCardPack) co_await Passed([](Then then) { Rounds().Rewards().OpenCardPack(std::move(then)); });
    if (unlocksArea) co_await Passed(&TryShowLeaderBoard);

    Rounds().NextLevel();
    if (CupManager::IsAreasActive()) CupRouletteManager::wasCurrentCupFailedOrLeft = true;

    const Ref<SlingshotModeManager> slingshot = SlingshotModeManager::Registered();
    if (slingshot && slingshot->CanStartSlingshotModeAfterCup()) {
        co_await Passed(
            [](Then then) { CardPackManager::Instance()->GrantPendingSkinMissionRewardsThen(std::move(then), false); });
        if (slingshot && slingshot->StartSlingshotModeAfterCup()) co_return;
    }
    EliminationRaceManager::ContinueLeaveAfterCardPackWithoutSlingshot();
}

}  // namespace flumeway
