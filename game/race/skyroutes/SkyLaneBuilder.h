// Samples the slides of a racing lane for the planner of flight routes. Main thread; the lane holds no scene object.
#pragma once

#include "game/race/skyroutes/planning/SkyLane.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class SkyLaneBuilder {
public:
    static SkyLane Build(int laneIndex, const TubeList& tubes);
    // The lane's samples with their directions and distances, from samples that have a place only.
    static void ToSamples(std::vector<SkyLaneSample>& samples);

private:
    using Samples = std::vector<SkyLaneSample>;
    static void AppendTube(const TubeSceneController& tube, int tubeIndex, Samples& samples);
    static bool IsRamp(engine::Ref<TubeSceneController> tube, engine::Ref<TubeSceneController> next);
    static void ApplyRoofHeight(const TubeSceneController& tube, Samples& samples, size_t first);
    static int GetFlags(const TubeSceneController& tube);
    static bool IsTunnel(const TubeSceneController& tube);
    static bool IsCutSegment(const TubeSceneController& tube);
};

}  // namespace flumeway
