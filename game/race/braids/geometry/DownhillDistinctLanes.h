// Searches for a lane between two ends that turns gently, is not too steep and keeps clear of the points of other
// lanes. Each gives none where no shape of its kind does.
#pragma once

#include "game/race/braids/geometry/LaneLine.h"

#include <optional>

namespace flumeway {

struct DownhillDistinctLanes {
    static constexpr float MinRadius = 20;
    static constexpr float Clearance = 13.5f;
    static constexpr float JunctionSkip = 6;  // at each end, where lanes must come close
    static constexpr float EndKeep = 15;      // at each end, where the slope stays that of the junction

    // The boldest of their kind.
    static std::optional<LaneLine> Serpentine(const LaneEnd& start, const LaneEnd& end, const LaneLine& others);
    static std::optional<LaneLine> Swing(const LaneEnd& start, const LaneEnd& end, bool toTheLeft,
                                         const LaneLine& others);
    // The shortest plain curve.
    static std::optional<LaneLine> BestTunnelShortcut(const LaneEnd& start, const LaneEnd& end, const LaneLine& others);

    // Whether a lane will do; its heights are fitted on the way.
    static bool Accept(LaneLine& lane, const LaneEnd& start, const LaneEnd& end, const LaneLine& others);
};

}  // namespace flumeway
