// Racing lanes: whole slides beside the main one, from the same start to the same pool. Lane 0 is the main track.
#pragma once

#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class SceneManager;

class RacingLanes {
public:
    explicit RacingLanes(SceneManager& track) : track(track) {}

    static void ResolveMultiLaneRace();  // fixed for the race that is being generated
    static bool MultiLaneRequested();

    int LaneCount() const { return 0; }  // none for a single-lane track
    const TubeList* GetLaneSequence(int laneIndex);
    bool IsLaneComplete(int laneIndex) const;
    bool IsBuilding() const { return false; }

    void RegisterProceduralReferenceLane();
    void BuildRacingLanes();
    void SpawnExtraLaneContent();
    void Clear();

private:
    [[maybe_unused]] SceneManager& track;
};

}  // namespace flumeway
