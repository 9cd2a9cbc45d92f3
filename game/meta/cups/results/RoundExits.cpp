#include "game/meta/cups/results/RoundExits.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/ServiceRecords.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/missions/leaderboard/WorldwideLeaderboardScreen.h"
#include "game/meta/shop/chests/ChestRoomPopup.h"
#include "game/meta/shop/chests/ChestroomController.h"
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

void RewardCardPack(bool award, RoundExits::Then then) {
    if (award) EliminationRaceManager::Instance()->Rewards().OpenCardPack(std::move(then));
    else then();
}

void ContinueAfterAreaUnlock(bool awardCardPack) {
    RewardCardPack(awardCardPack, [] { RoundExits::TryShowLeaderBoard(&EliminationRaceManager::LeaveAfterCardPack); });
}

void OnRaceEnd() {
    if (CupManager::ReturnToMenuAfterEachRace()) EliminationRaceManager::TransitionToMainMenuAfterWin();
    else EliminationRaceManager::LeaveToNextRace();
}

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

void RoundExits::GoOnInCup() {
    TryShowChestRoom([] { TryShowLeaderBoard(&OnRaceEnd); });
}

void RoundExits::LeaveCup() {
    CupRouletteManager::wasCurrentCupFailedOrLeft = true;
    EliminationRaceManager::TransitionToMainMenu();
}

void RoundExits::ContinueAfterCupCompleteAds(bool awardCardPack) {
    EliminationRaceManager& rounds = *EliminationRaceManager::Instance();
    if (rounds.UnlockedNextArea()) rounds.ShowAreaCupUnlockThen([=] { ContinueAfterAreaUnlock(awardCardPack); });
    else RewardCardPack(awardCardPack, &EliminationRaceManager::LeaveAfterCardPack);
}

}  // namespace flumeway
