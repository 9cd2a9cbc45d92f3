// The offers to play without advertisements, which the main menu makes after cups were won.
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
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
    if (!dynamic_cast<MainMenuScreen*>(screen.Get())) return;
    const auto open = [this] {
        if (NoAdsOffer::IsOwned()) return false;
        if (FeatureManager::IsOn(&FeatureConfiguration::NoAdsOffer) && ShouldShowNoAdsPopup()) {
            UIManager::Instance()->OpenPopupAsync<NoAdsOfferPopup>();
            return true;
        }
        const bool isTired = FeatureManager::IsOn(&FeatureConfiguration::TiredOfAdsPopup) && currentCupIndex > 0 &&
                             currentCupIndex % 2 == 0;
        if (isTired) UIManager::Instance()->OpenPopupAsync<MultistepTiredOfAdsPopup>();
        return isTired;
    };
    MainMenuTurns::Instance()->Ask(MenuTurn::AdvertisementOffer,
                                   {.open = open, .onSeen = [this] { MarkNoAdsPopupShown(); }});
}

const PlayerPrefsBool* CupManager::DueNoAdsPopup() const {
    CheckAndResetDailyTracking();
    const int races = GetLevelsPerCup();
    const int firstLevel = FeatureManager::Configuration().NoAdsOffer.Config().FirstTimeAppearance;
    const int laterCup = firstLevel >= races ? firstLevel / races : races;
    if (!firstCupPopupShownToday.Value() && cupsWonToday.Value() == 1) return &firstCupPopupShownToday;
    return !thirdCupPopupShownToday.Value() && cupsWonToday.Value() == laterCup ? &thirdCupPopupShownToday : nullptr;
}

void CupManager::MarkNoAdsPopupShown() const {
    if (const PlayerPrefsBool* const due = DueNoAdsPopup()) due->SetValue(true);
}

void CupManager::CountCupWonToday() { cupsWonToday.Add(1); }

void CupManager::CheckAndResetDailyTracking() {
    const std::string today = DateTime::Now().ToText("yyyy-MM-dd");
    if (today == lastTrackedDate.Value()) return;
    lastTrackedDate.SetValue(today);
    cupsWonToday.SetValue(0);
    firstCupPopupShownToday.SetValue(false);
    thirdCupPopupShownToday.SetValue(false);
}

}  // namespace flumeway
