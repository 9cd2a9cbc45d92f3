/*
 * Deletes a fixed list of stored keys and then sets a marker that makes later runs return at once.
 * The marker comes last, so a run that breaks off before it is repeated.
 */
#include "game/foundation/data/SkipItsRemovalMigration.h"

#include "engine/data/Preferences.h"

namespace flumeway {

using engine::Preferences;

void SkipItsRemovalMigration::Run() {
    constexpr const char* MIGRATION_KEY = "MIGRATION_SKIPITS_REMOVED_V1";
    if (Preferences::GetInt(MIGRATION_KEY) == 1) return;
    for (const char* const key :
         {"Currency_Balance_SkipIts", "HAS_SKIP_ITS_BOUGHT_ONCE", "WAS_SKIP_ITS_INTRO_SHOWN",
          "CardData_currency_7_CardCount", "CardData_currency_7_Level", "CardData_currency_8_CardCount",
          "CardData_currency_8_Level", "CardData_currency_9_CardCount", "CardData_currency_9_Level"})
        Preferences::Delete(key);
    Preferences::SetInt(MIGRATION_KEY, 1);
    Preferences::Save();
}

}  // namespace flumeway
