// Keeps plain bots near the player, where there are no smart ones. Who trails gets a bonus that grows with the leader's
// distance; who leads has bots land ahead, and the pack is pulled up behind. It runs on the game's time and chance,
// so such races do not repeat.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class BotController;
class PathFollower;

class RubberBandingManager : public SingletonMB<RubberBandingManager> {
    COMPONENT_TYPE(RubberBandingManager, SingletonMB<RubberBandingManager>)

public:
    float maxRaceDifferenceSpeed = 0;        // the player's largest bonus, units per second
    float PlayerLeaderDistanceHardness = 0;  // 1 beside the leader, 0 far behind

    void StartRace();  // also after a revival
    void StopRace() { StopAllRoutines(); }

    static float SafeProgress(const engine::Ref<PathFollower>& follower);     // share of its track
    static float CalculatePlayerLeaderDistance();                             // as such a share
    static void CalculatePlayerBotsDistances(std::vector<float>& distances);  // metres, by rank
    void ControlCharactersSpeeds() const;

private:
    engine::Routine UpdateRubberBanding();
    static engine::Ref<BotController> BotAtRank(size_t rank);  // none where no bot rides there
    static bool TryLandBotAhead();
    bool CatchUp(bool mayMoveBots);  // true when it ended early, to be fair

    std::vector<float> _cachedBotsDistances;
};

}  // namespace flumeway
