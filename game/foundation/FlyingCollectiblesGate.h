// Whether the race that is being prepared has collectables in the air.
#pragma once

namespace flumeway {

struct FlyingCollectiblesGate {
    static void CacheForRace();  // by the track generator, before it plans sky routes
    static bool IsActiveThisRace();
    static void SetSkyRoutesSpawnedThisRace(bool spawned);
    // The routes' coins then stand in for the race's bonus coins.
    static bool IsBonusRaceCoinRewardBlocked();
};

}  // namespace flumeway
