// Tubes as the builders of lanes see them: lines of points, ends, and where a junction fits.
#pragma once

#include "engine/core/Object.h"
#include "game/race/braids/geometry/LaneLine.h"

namespace flumeway {

class TubeSceneController;

struct LaneMeasures {
    using Tube = engine::Ref<TubeSceneController>;

    static LaneLine SampleCentreLine(const TubeSceneController& tube);
    static LaneEnd EntryOf(const Tube& tube);
    static LaneEnd ExitOf(const Tube& tube);
    static bool LeavesAtMergeSlope(const TubeSceneController& tube);
    static bool IsBraidEntryTube(const Tube& tube);  // a split may follow it
};

}  // namespace flumeway
