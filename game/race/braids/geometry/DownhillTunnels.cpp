/*
 * Turns planned shares of three lanes into closed ranges of points, cuts the lanes there, and
 * picks tunnels for a lane without a plan. Ranges shifts each mouth to where the pitch is steady
 * and drops a tunnel that grows too short. Pieces snaps those ranges to the given piece starts and
 * marks each piece as open or closed, so both must count the same points. ShortcutTunnels works
 * alone, on pieces already cut.
 */
#include "game/race/braids/geometry/DownhillTunnels.h"

#include <algorithm>
#include <set>

namespace flumeway {

using namespace engine;
using namespace LaneLines;

namespace {

constexpr float MouthWindow = 10, MaxMouthTurnDeg = 10;
constexpr float MinStretch = 20;  // of a tunnel, and of the open lane after it
constexpr int SnapSamples = 4;
constexpr float ShortcutMaxTunnelRun = 150, ShortcutMinOpenRun = 25;

float Pitch(Vector3 a, Vector3 b) { return Atan2(a.y - b.y, Max(PlanDistance(a, b), 0.0001f)) * RadiansToDegrees; }

// The change of pitch at point i in degrees, from the ten units before it to the ten after. Point
// 0 has nothing before it and takes the pitch of its first step. A drop of 5 degrees that becomes
// 20 gives 15, too much for a mouth.
float MouthTurn(const LaneLine& lane, const std::vector<float>& along, int i) {
    const float before = i == 0 ? Pitch(lane[0], lane[Min(1, int(lane.size()) - 1)])
                                : Pitch(lane[IndexAt(along, along[i] - MouthWindow)], lane[i]);
    return Abs(Pitch(lane[i], lane[IndexAt(along, along[i] + MouthWindow)]) - before);
}

// The nearest steady point before the wanted one, else after it; -1 where there is none.
int MoveMouth(const LaneLine& lane, const std::vector<float>& along, int start, int floor, int end) {
    for (int i = start; i >= floor; --i)
        if (MouthTurn(lane, along, i) <= MaxMouthTurnDeg) return i;
    for (int i = start + 1; i < end && along[end] - along[i] >= MinStretch; ++i)
        if (MouthTurn(lane, along, i) <= MaxMouthTurnDeg) return i;
    return -1;
}

int Snap(int cut, const std::vector<int>& pieceStarts) {
    for (const int start : pieceStarts)
        if (Abs(start - cut) <= SnapSamples) return start;
    return cut;
}

using Stretches = std::vector<DownhillTunnelPlan::Stretch>;
DownhillTunnelPlan TunnelsOf(Stretches left, Stretches centre, Stretches right) {
    return {{std::move(left), std::move(centre), std::move(right)}};
}

}  // namespace

DownhillTunnelPlan DownhillTunnelPlan::OnlySlot(int slot) const {
    DownhillTunnelPlan plan;
    plan._tunnels[slot] = _tunnels[slot];
    return plan;
}

DownhillTunnelPlan DownhillTunnelPlan::Alternating() {
    return TunnelsOf({{0, 0.35f}, {0.7f, 1}}, {{0.25f, 0.75f}}, {{0, 0.55f}});
}
DownhillTunnelPlan DownhillTunnelPlan::OpenCloseHold() {
    return TunnelsOf({{0, 0.4f}}, {{0, 0.3f}, {0.65f, 1}}, {{0, 1}});
}
DownhillTunnelPlan DownhillTunnelPlan::Frequent() {
    return TunnelsOf({{0, 0.1f}, {0.2f, 0.3f}, {0.4f, 0.5f}, {0.6f, 0.7f}, {0.8f, 0.9f}},
                     {{0.06f, 0.16f}, {0.28f, 0.38f}, {0.5f, 0.6f}, {0.72f, 0.82f}, {0.92f, 1}},
                     {{0, 0.08f}, {0.16f, 0.26f}, {0.36f, 0.46f}, {0.56f, 0.66f}, {0.76f, 0.86f}});
}
DownhillTunnelPlan DownhillTunnelPlan::StaggeredExits() { return TunnelsOf({{0, 0.3f}}, {{0, 1}}, {{0, 0.6f}}); }

DownhillTunnelGeometry::SlotRanges DownhillTunnelGeometry::Ranges(const std::array<LaneLine, 3>& lanes,
                                                                  const DownhillTunnelPlan& plan) {
    SlotRanges ranges;
    for (size_t slot = 0; slot < lanes.size(); ++slot) {
        const std::vector<float> along = Arcs(lanes[slot]);
        int floor = 0;
        for (const DownhillTunnelPlan::Stretch& stretch : plan._tunnels[slot]) {
            const int from = IndexAt(along, along.back() * stretch.From),
                      to = IndexAt(along, along.back() * stretch.To);
            // A mouth moves back no further than floor, MinStretch past the end of the last tunnel
            // kept. On a lane of 200 units, the first left tunnel of Alternating ends at 70, so
            // the second, wanted at 140, can begin at 90 at the earliest.
            const int mouth = MoveMouth(lanes[slot], along, Max(floor, from), floor, to);
            if (mouth < 0 || along[to] - along[mouth] < MinStretch) continue;
            ranges[slot].push_back({mouth, to});
            floor = IndexAt(along, along[to] + MinStretch);
        }
    }
    return ranges;
}

DownhillTunnelGeometry::LanePieces DownhillTunnelGeometry::Pieces(const std::vector<int>& pieceStarts,
                                                                  SlotRanges ranges) {
    std::set<int> cuts(pieceStarts.begin(), pieceStarts.end());
    for (std::vector<Range>& ofSlot : ranges)
        for (Range& range : ofSlot) {
            // Snapping keeps slivers from arising beside a piece start. With starts 0, 50 and 100,
            // a tunnel from 48 to 80 becomes 50 to 80; the pieces then begin at 0, 50 and 80, and
            // their seed pieces are 0, 1 and 1.
            range = {Snap(range.from, pieceStarts), Snap(range.to, pieceStarts)};
            cuts.insert({range.from, range.to});
        }
    LanePieces pieces{{cuts.begin(), cuts.end()}};
    size_t seed = 0;
    for (size_t j = 0; j + 1 < pieces.starts.size(); ++j) {
        while (seed + 2 < pieceStarts.size() && pieces.starts[j] >= pieceStarts[seed + 1]) ++seed;
        pieces.seedPiece.push_back(int(seed));
        const int middle = (pieces.starts[j] + pieces.starts[j + 1]) / 2;
        // Both ends of each range are cuts by now, so a piece lies wholly inside or outside a
        // range and its middle point speaks for all of it.
        const auto holdsMiddle = [&](Range range) { return range.from <= middle && middle < range.to; };
        for (size_t slot = 0; slot < ranges.size(); ++slot)
            pieces.tunnel[slot].push_back(std::any_of(ranges[slot].begin(), ranges[slot].end(), holdsMiddle));
    }
    return pieces;
}

std::vector<bool> DownhillTunnelGeometry::ShortcutTunnels(const LaneLine& lane, const std::vector<int>& starts) {
    const std::vector<float> along = Arcs(lane);
    std::vector<bool> tunnel(starts.size() - 1);
    float run = 0, open = ShortcutMinOpenRun;
    for (size_t k = 1; k + 1 < tunnel.size(); ++k) {
        const float length = along[starts[k + 1]] - along[starts[k]];
        const bool isInRun = tunnel[k - 1];
        run = isInRun ? run + length : length;
        // The first and last piece stay open, as the loop leaves them out. With pieces of 40 and
        // steady mouths, three close for a run of 120; the fourth would make it 160 and stays
        // open, and after those 40 open units the next may close.
        tunnel[k] = run <= ShortcutMaxTunnelRun && (isInRun || (open >= ShortcutMinOpenRun && length >= MinStretch &&
                                                                MouthTurn(lane, along, starts[k]) <= MaxMouthTurnDeg));
        if (!tunnel[k]) open = isInRun ? length : open + length;
    }
    return tunnel;
}

}  // namespace flumeway
