/*
 * Lists the fields of the chest room's settings by name and sorts reward values into named tiers.
 */
#include "game/meta/shop/chests/ChestroomConfig.h"

#include "engine/data/Fields.h"

namespace flumeway {

using namespace engine;

FIELDS(ChestroomPrize, rewardType, productId, currencyValue, soundRatio)
FIELDS(ChestRoomChestsConfig, ChestPrizes)
FIELDS(ChestroomConfig, KeyFirstSpawn, SmallTier, MediumTier, BigTier, GrandTier, KeyProbabilityBeforeRace,
       NoThanksDelay, KeyMovementDuration, ChestOpenMultiplier, KeyPlacementLevelPercentage,
       RepositionDistancePercentage, MaxRepositions, GoldCoinsBeforeKey, KeySpawnInBouncePadChance)

const char* ChestroomConfig::TierOf(int rewardValue) const {
    // Tested from the highest threshold down, so the first match wins. With the defaults, 100 is
    // "big", 99 is "medium" and 19 is "none".
    if (rewardValue >= GrandTier) return "grand";
    if (rewardValue >= BigTier) return "big";
    if (rewardValue >= MediumTier) return "medium";
    return rewardValue >= SmallTier ? "small" : "none";
}

}  // namespace flumeway
