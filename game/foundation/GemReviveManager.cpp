/*
 * Keeps two counts, all revives and those paid with gems, and derives the next price from them.
 * Both go back to 0 at a race's start, provided the feature was on when OnStart ran.
 */
#include "game/foundation/GemReviveManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/race/flow/EventBus.h"

namespace flumeway {

FIELDS(GemReviveManager)

void GemReviveManager::OnStart() {
    if (FeatureManager::Configuration().GemRevive) EventBus::OnRaceStart.Add(this, &GemReviveManager::OnRaceStart);
}
void GemReviveManager::OnRaceStart() { numberOfReviveUsed = numberOfGemReviveUsed = 0; }

void GemReviveManager::IncrementNumberOfReviveUsed() {
    ++numberOfReviveUsed;
    if (numberOfReviveUsed > 1 || FeatureManager::Configuration().GemRevive.Config().ReplaceFirstRV)
        ++numberOfGemReviveUsed;
}

int GemReviveManager::GetGemCost() const {
    const GemReviveRemoteConfiguration& config = FeatureManager::Configuration().GemRevive.Config();
    // Revives that cost no gems use up steps too. With base 10, multiplier 2, cap 4 and one free
    // revive, the exponent stops at 4 - 1 - 1 = 2: prices run 10, 20, 40, 40.
    const int cap = config.NumberOfReviveUntilCostCap - 1 - (numberOfReviveUsed - numberOfGemReviveUsed);
    const int paidBefore = std::min(std::max(numberOfGemReviveUsed, 0), cap);
    return int(config.BaseGemsCost * std::pow(double(config.GemsCostMultiplier), paidBefore));
}

}  // namespace flumeway
