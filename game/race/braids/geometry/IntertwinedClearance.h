// Whether lanes that weave round each other keep their distance: from each other, from themselves and from the track.
// Their ends are not looked at, since lanes meet there. A test that fails says where.
#pragma once

#include "game/race/braids/geometry/LaneLine.h"
#include "game/race/track/PointGrid.h"

#include <string>

namespace flumeway {

struct IntertwinedClearance {
    static constexpr float LaneClearance = 11;
    static constexpr float SelfClearance = 12;
    static constexpr float TrackClearance = 12;
    static constexpr float EndSkipLength = 30;

    static bool LanesClear(std::span<const LaneLine> lanes, std::string& failure);
    static bool TrackClear(std::span<const LaneLine> lanes, const PointGrid& track, std::string& failure);

    static PointGrid NewTrackGrid() { return PointGrid(TrackClearance); }
    static void AddLine(PointGrid& track, const LaneLine& line);
    static void AddLanes(PointGrid& track, std::span<const LaneLine> lanes);
};

}  // namespace flumeway
