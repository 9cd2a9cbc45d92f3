/*
 * Tries fixed lists of shapes between two ends until one passes Accept. DownhillShortcutGeometry
 * draws the shapes, and Accept fits the heights of each before it judges the ride, so a lane that
 * is returned has its final heights. Serpentine and Swing take the first that passes, which makes
 * the order of the lists and loops their preference. BestTunnelShortcut goes through its whole
 * grid and keeps the shortest.
 */
#include "game/race/braids/geometry/DownhillDistinctLanes.h"

#include "game/race/braids/geometry/DownhillShortcutGeometry.h"
#include "game/race/braids/geometry/LaneShape.h"

#include <array>

namespace flumeway {

using namespace engine;
using namespace LaneLines;

namespace {

// From the boldest to the mildest.
constexpr std::array Bows{30.0f, 24.0f, 18.0f}, Amplitudes{12.0f, 10.0f, 8.0f}, SerpentineHandles{0.35f, 0.25f, 0.45f};
constexpr std::array SwingWidths{160.0f, 130.0f, 100.0f, 70.0f};
constexpr std::array SwingReaches{260.0f, 200.0f, 140.0f}, SwingTails{140.0f, 100.0f, 60.0f};
constexpr std::array SwingLeads{60.0f, 30.0f};
constexpr float BendLength = 70, Fade = 60;
constexpr int MinBends = 3;
constexpr float TunnelShortcutMinHandle = 30, TunnelShortcutMaxHandle = 330, TunnelShortcutHandleStep = 30;

}  // namespace

// The order matters: FitDescent rewrites the heights, and the tests after it must see the result.
// A lane that is refused may already have been changed, so callers drop it.
bool DownhillDistinctLanes::Accept(LaneLine& lane, const LaneEnd& start, const LaneEnd& end, const LaneLine& others) {
    return LaneShape::TightestRadius(lane, start, end) >= MinRadius &&
           DownhillShortcutGeometry::FitDescent(lane, start, end, EndKeep) &&
           ClosestApproach(lane, others, JunctionSkip, Clearance) >= Clearance &&
           LaneShape::CanBeRidden(lane, start, end);
}

std::optional<LaneLine> DownhillDistinctLanes::Serpentine(const LaneEnd& start, const LaneEnd& end,
                                                          const LaneLine& others) {
    const float distance = PlanDistance(start.position, end.position);
    // A distance of 280 gives 4 bends; one of 100 would give 1 and is raised to 3.
    const int bends = Max(MinBends, RoundToInt(distance / BendLength));
    // The bow changes slowest, so a milder one is tried only after every amplitude and handle has
    // failed with the bolder.
    for (const float bow : Bows)
        for (const float amplitude : Amplitudes)
            for (const float share : SerpentineHandles) {
                LaneLine lane = DownhillShortcutGeometry::SerpentineLane(
                    start, end, {{distance * share, distance * share}, bow, amplitude, bends, Fade});
                if (Accept(lane, start, end, others)) return lane;
            }
    return std::nullopt;
}

std::optional<LaneLine> DownhillDistinctLanes::Swing(const LaneEnd& start, const LaneEnd& end, bool toTheLeft,
                                                     const LaneLine& others) {
    // Up to 72 shapes, the width changing slowest and the lead fastest. Their sizes are fixed and
    // do not grow with the distance between the ends.
    for (const float width : SwingWidths)
        for (const float reach : SwingReaches)
            for (const float tail : SwingTails)
                for (const float lead : SwingLeads) {
                    LaneLine lane =
                        DownhillShortcutGeometry::SwingLane(start, end, {lead, reach, width, tail, toTheLeft});
                    if (Accept(lane, start, end, others)) return lane;
                }
    return std::nullopt;
}

std::optional<LaneLine> DownhillDistinctLanes::BestTunnelShortcut(const LaneEnd& start, const LaneEnd& end,
                                                                  const LaneLine& others) {
    std::optional<LaneLine> best;
    float bestLength = Infinity;
    // Eleven lengths for each handle, from 30 to 330, make 121 pairs.
    for (float out = TunnelShortcutMinHandle; out <= TunnelShortcutMaxHandle; out += TunnelShortcutHandleStep)
        for (float in = TunnelShortcutMinHandle; in <= TunnelShortcutMaxHandle; in += TunnelShortcutHandleStep) {
            LaneLine lane = DownhillShortcutGeometry::SideLane(start, end, {out, in});
            const float length = PlanLength(lane);
            // Lengths are compared first, which spares the full test for lanes that could not win.
            // Accept moves points only up or down, so the plan length taken before it still holds.
            if (length >= bestLength || !Accept(lane, start, end, others)) continue;
            best = std::move(lane);
            bestLength = length;
        }
    return best;
}

}  // namespace flumeway
