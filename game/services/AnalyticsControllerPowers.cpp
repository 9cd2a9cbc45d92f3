// Events of the power-ups, the power levels and the shark.
#include "game/services/AnalyticsController.h"

#include "engine/core/FormatCulture.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

namespace {

Json UpgradeContext(Json context, std::string_view type, int level) {
    context.Set("power_up_type", type);
    context.Set("power_up_level", std::to_string(level));
    return context;
}

constexpr std::string_view UpgradeBoughtEvent = "power_up_upgrade_bought";

}  // namespace

void AnalyticsController::SharkModeFinished(float startTime, int kills) {
    Json context = GetDefaultContext();
    context.Set("total_races", DataManager::GetRaceSettings().RaceNum + 1);
    context.Set("shark_mode_triggered_times", startTime);
    context.Set("kills_shark", kills);
    TolvexBrume::TrackCustomEventWithContext("shark_mode_triggered", context, "custom", Providers);
}

void AnalyticsController::PowerUpUpgradeBought(Text powerUpType, int powerUpLevel) {
    TolvexBrume::TrackCustomEventWithContext(
        UpgradeBoughtEvent, UpgradeContext(GetDefaultContext(), powerUpType, powerUpLevel), "custom", Providers);
}

void AnalyticsController::PowerUpUpgradeBought(Text powerUpType, int powerUpLevel, int raceIndex) {
    Json context = UpgradeContext(GetDefaultContext(), powerUpType, powerUpLevel);
    context.Set("race_index", raceIndex);
    TolvexBrume::TrackCustomEventWithContext(UpgradeBoughtEvent, context, "custom", Providers);
}

void AnalyticsController::PowerLevelBought(int level, Text cardId, Text payMethod, PowerCardRarity rarity,
                                           int raceIndex) {
    Json context = UpgradeContext(GetDefaultContext(), "PowerLevel", level);
    context.Set("race_index", raceIndex);
    context.Set("power_card", cardId);
    context.Set("power_pay", payMethod);
    context.Set("power_rarity", ToLower(EnumName(rarity)));
    TolvexBrume::TrackCustomEventWithContext(UpgradeBoughtEvent, context, "custom", Providers);
}

void AnalyticsController::SharkUpgradeBought(SharkUpgradeType type, int level, Text payMethod, int raceIndex) {
    Json context = UpgradeContext(GetDefaultContext(), Format("Shark{0}", EnumName(type)), level);
    context.Set("shark_level", PowerTiersRuntime::SharkLevels().GetLevel(
                                   PowerTiersRuntime::Instance()->SharkUpgrades().TotalUpgrades()));
    context.Set("race_index", raceIndex);
    context.Set("power_pay", payMethod);
    TolvexBrume::TrackCustomEventWithContext(UpgradeBoughtEvent, context, "custom", Providers);
}

}  // namespace flumeway
