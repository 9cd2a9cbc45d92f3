// The offers to play without advertisements, which the main menu makes after cups were won.
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/offers/MultistepTiredOfAdsPopup.h"
#include "game/services/NoAdsOffer.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

const PlayerPrefsString lastTrackedDate("CupManager_LastTrackedDate");
const PlayerPrefsInt cupsWonToday("CupManager_CupsWonToday");
const PlayerPrefsBool firstCupPopupShownToday("CupManager_FirstCupPopupShownToday");
const PlayerPrefsBool thirdCupPopupShownToday("CupManager_ThirdCupPopupShownToday");

}  // namespace

void CupManager::CheckPopupConditions(Ref<UIScreen> screen) {
    if (!dynamic_cast<MainMenuScreen*>(screen.Get()) || NoAdsOffer::IsOwned()) return;
    if (FeatureManager::IsOn(&FeatureConfiguration::NoAdsOffer) && ShouldShowNoAdsPopup())
        UIManager::Instance()->OpenPopupAsync<NoAdsOfferPopup>();
    else if (FeatureManager::IsOn(&FeatureConfiguration::TiredOfAdsPopup) && currentCupIndex > 0 &&
             currentCupIndex % 2 == 0)
        UIManager::Instance()->OpenPopupAsync<MultistepTiredOfAdsPopup>();
}

bool CupManager::ShouldShowNoAdsPopup() {
    const Ref<LeaguesManager> leagues = LeaguesManager::Registered();
    if (leagues && leagues->IsPendingCompletedRank()) return false;  // its celebration goes first
    CheckAndResetDailyTracking();
    const auto isDue = [](const PlayerPrefsBool& shown, int cupsWon) {
        if (shown.Value() || cupsWonToday.Value() != cupsWon) return false;
        shown.SetValue(true);
        return true;
    };
    const int races = GetLevelsPerCup();
    const int firstLevel = FeatureManager::Configuration().NoAdsOffer.Config().FirstTimeAppearance;
    return isDue(firstCupPopupShownToday, 1) ||
           isDue(thirdCupPopupShownToday, firstLevel >= races ? firstLevel / races : races);
}

void CupManager::CountCupWonToday() { cupsWonToday.SetValue(cupsWonToday.Value() + 1); }

void CupManager::CheckAndResetDailyTracking() {
    const std::string today = DateTime::Now().ToText("yyyy-MM-dd");
    if (today == lastTrackedDate.Value()) return;
    lastTrackedDate.SetValue(today);
    cupsWonToday.SetValue(0);
    firstCupPopupShownToday.SetValue(false);
    thirdCupPopupShownToday.SetValue(false);
}

}  // namespace flumeway
