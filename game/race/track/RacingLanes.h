// Racing lanes: whole slides beside each other, from the same start to the same pool. An authored level brings its own;
// on a generated one, lane 0 is the main track and the others grow, frame by frame, once that is complete.
#pragma once

#include "engine/async/Routine.h"
#include "game/race/track/ILevelGenerator.h"

#include <deque>
#include <functional>

namespace flumeway {

class RacingLaneBuild;
class SceneManager;

class RacingLanes {
public:
    explicit RacingLanes(SceneManager& track) : track(track) {}

    static void ResolveMultiLaneRace();  // fixed for the race that is being generated
    static bool MultiLaneRequested();

    int LaneCount() const { return count; }          // none for a single-lane track
    const TubeList* GetLaneSequence(int laneIndex);  // null for an unknown one; it is empty once the track has gone
    bool IsLaneComplete(int laneIndex) const;
    bool IsBuilding() const { return isBuilding; }

    using Builder = std::function<void(TubeList& lane)>;
    TubeList& AddLane(Builder onDemand = {});

    void RegisterProceduralReferenceLane();
    void BuildRacingLanes();
    void SpawnExtraLaneContent();  // on all but lane 0
    void Clear();

private:
    struct Lane {
        TubeList tubes;
        Builder onDemand;
        bool isComplete = true;
    };
    static bool RollMultiLaneRace();
    engine::Routine BuildRacingLanesAsync(std::vector<RacingLaneBuild> builds);
    void SpawnLaneContent(const TubeList& lane) const;

    SceneManager& track;
    std::deque<Lane> _laneSequences;  // never shrinks: followers keep pointers to the lists
    int count = 0;
    engine::RoutineHandle _laneBuildCoroutine;
    bool isBuilding = false;
};

}  // namespace flumeway
