// Events of the power-ups, the power levels and the shark.
#include "game/services/AnalyticsController.h"

#include "engine/core/FormatCulture.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/race/flow/phases/DataManager.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view UpgradeBoughtEvent = "power_up_upgrade_bought";

}  // namespace

void AnalyticsController::SharkModeFinished(float startTime, int kills) {
    Track("shark_mode_triggered", {{"total_races", DataManager::GetRaceSettings().ComingRace()},
                                   {"shark_mode_triggered_times", startTime},
                                   {"kills_shark", kills}});
}

void AnalyticsController::PowerUpUpgradeBought(Text powerUpType, int powerUpLevel) {
    Track(UpgradeBoughtEvent, {{"power_up_type", powerUpType}, {"power_up_level", std::to_string(powerUpLevel)}});
}

void AnalyticsController::PowerUpUpgradeBought(Text powerUpType, int powerUpLevel, int raceIndex) {
    Track(
        UpgradeBoughtEvent,
        {{"power_up_type", powerUpType}, {"power_up_level", std::to_string(powerUpLevel)}, {"race_index", raceIndex}});
}

void AnalyticsController::PowerLevelBought(int level, Text cardId, Text payMethod, PowerCardRarity rarity,
                                           int raceIndex) {
    Track(UpgradeBoughtEvent, {{"power_up_type", "PowerLevel"},
                               {"power_up_level", std::to_string(level)},
                               {"race_index", raceIndex},
                               {"power_card", cardId},
                               {"power_pay", payMethod},
                               {"power_rarity", ToLower(EnumName(rarity))}});
}

void AnalyticsController::SharkUpgradeBought(SharkUpgradeType type, int level, Text payMethod, int raceIndex) {
    Json context = GetDefaultContext();
    context.Set("power_up_type", Format("Shark{0}", EnumName(type)));
    if (const Ref<PowerTiersRuntime> runtime = PowerTiersRuntime::Registered())
        context.Set("shark_level", PowerTiersRuntime::SharkLevels().GetLevel(runtime->SharkUpgrades().TotalUpgrades()));
    Track(UpgradeBoughtEvent,
          {{"power_up_level", std::to_string(level)}, {"race_index", raceIndex}, {"power_pay", payMethod}},
          std::move(context));
}

}  // namespace flumeway
