// Whether the race that is being prepared has collectables in the air.
#pragma once

namespace flumeway {

struct FlyingCollectiblesGate {
    static void CacheForRace();  // by the track generator, before it plans sky routes
    static bool IsActiveThisRace();
    // Coins in the air stand in for the race's bonus coins, also where there are none.
    static bool IsBonusRaceCoinRewardBlocked();
};

}  // namespace flumeway
