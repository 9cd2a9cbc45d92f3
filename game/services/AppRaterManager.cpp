#include "game/services/AppRaterManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ServiceRecords.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/services/ReviewPrompt.h"

namespace flumeway {

using namespace engine;

FIELDS(AppRaterManager)

namespace {

Static<CupVictoryTracker> cupVictories;

}  // namespace

void AppRaterManager::OnStart() {
    EventBus::OnMainMenu.AddOwned(this, &TryShowOnMainMenu);
    EventBus::OnCountDownStart.AddOwned(this, &RecordRaceStart);
    EventBus::OnRaceStart.AddOwned(this, &RecordRaceStart);
}

void AppRaterManager::RecordRaceStart() {
    if (const auto& race = RaceInCups::Played()) cupVictories->Record(race->cupNumber);
}

int AppRaterManager::GetCupThreshold(bool isVariantActive) {
    constexpr int Least = ReviewPromptRules::ControlMinCupsCompleted;
    return isVariantActive ? Max(FeatureManager::Configuration().ReviewPrompt.Config().MinCupsCompleted, Least) : Least;
}

void AppRaterManager::TryShowOnMainMenu() {
    const auto isShowing = [] { return TolvexBrumeServices::Get<AppRater>().IsShowing(); };
    const auto ask = [isShowing] {
        const int current = RaceInCups::Current()->cupNumber;
        const bool hadCupVictory = cupVictories->ConsumeOnMainMenu(current);
        const bool active = FiveStarAndroidAppRater::IsVariantActive();
        if (current - 1 < GetCupThreshold(active) || (active && !hadCupVictory)) return false;
        FiveStarAndroidAppRater::InstallIfEnabled();
        AndroidRatingAnalyticsAdapter::InstallIfNeeded();
        TolvexBrume::TryToShowAppRater();
        return isShowing();
    };
    MainMenuTurns::Instance()->Ask(MenuTurn::Rating, {.open = ask, .isOpen = isShowing});
}

bool AppRaterManager::WasAppRaterJustTriggered(int thresholdSeconds) {
    const AppRater* const rater = TolvexBrumeServices::TryGet<AppRater>();
    return rater && rater->statistics.shownAt >= 1 && AppRater::Now() - rater->statistics.shownAt <= thresholdSeconds;
}

}  // namespace flumeway
