// What the player earns in a race, and its counters.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/race/flow/RaceTimingTracker.h"

namespace flumeway {

// What happens in a race is reported to the one instance by calls, while the counters over all
// races are static and need no instance.
class ScoreManager : public SingletonMB<ScoreManager> {
    COMPONENT_TYPE(ScoreManager, SingletonMB<ScoreManager>)

public:
    // Held by value, so it lives as long as this component and not just for one race.
    RaceTimingTracker RaceTiming;

    // ShortRace::Prepare calls it with true for each course, before the intro.
    void InitScore(bool resetCoins);
    void UpdateLeaderSliderPos(float distance);
    void UpdatePlayerSliderPos();
    void GliderUsed();
    void JetStreamUsed();
    void ObstacleHit();
    void PlayerJumped();
    void PlayerHit();
    void PlayerLandedOnTube();
    void PlayerKilledSomeone();
    void SpeedBoostUsed();
    void PoolCollectableHit(engine::SceneObject& object);
    void TryAddAirTimeBonus(float seconds);
    void BonusAirCoins(float seconds, bool showNotification, bool landedOnTube);
    void BonusPerfectLandCoin();
    void RegisterRacePassed();
    float PlayerRacePositionBonusCoins(bool reviving) const;
    int FreeJumps() const;

    // Over all races ever.
    static int TotalKillCount();
    // As a number of races, not an index.
    static int RacesPassedCount();
    static int SlingshotPoolsReachedCount();
};

}  // namespace flumeway
