/*
 * Tests rows of lane points against each other and against a grid of track points, and stops at
 * the first pair that is too close. Both tests leave out the first and last EndSkipLength of a
 * lane through TestedLane. The grid has to be filled with AddLine or AddLanes before TrackClear
 * can find anything in it.
 */
#include "game/race/braids/geometry/IntertwinedClearance.h"

#include "engine/core/Format.h"

namespace flumeway {

using namespace engine;
using namespace LaneLines;

namespace {

constexpr float SelfSkipLength = 40;  // points nearer than this along their lane are neighbours
constexpr float TrackSampleSpacing = 3;

struct TestedLane {
    std::vector<float> arcs;
    int first = 0;
    int end = 0;  // after the last point that is tested

    // A lane shorter than twice EndSkipLength ends up with first equal to end, so none of its
    // points are tested and it passes.
    explicit TestedLane(const LaneLine& lane) : arcs(Arcs(lane)), end(int(lane.size())) {
        while (first < end && arcs[first] < IntertwinedClearance::EndSkipLength) ++first;
        while (end > first && arcs[end - 1] > arcs.back() - IntertwinedClearance::EndSkipLength) --end;
    }
};

}  // namespace

// A lane cannot come nearer to a point faster than it runs, so from a point far off the search leaps ahead. Lanes that
// cross a storey apart are further from each other than they need be.
bool IntertwinedClearance::LanesClear(std::span<const LaneLine> lanes, std::string& failure) {
    const std::vector<TestedLane> tested(lanes.begin(), lanes.end());
    for (size_t own = 0; own < lanes.size(); ++own)
        for (int i = tested[own].first; i < tested[own].end; ++i)
            for (size_t other = own; other < lanes.size(); ++other) {
                const std::vector<float>& arcs = tested[other].arcs;
                const bool isSelf = other == own;
                const float least = isSelf ? SelfClearance : LaneClearance;
                // Against itself a lane is searched ahead of point i only, since the pairs behind
                // were met from their other point.
                int k = isSelf ? IndexAt(arcs, arcs[i] + SelfSkipLength) : tested[other].first;
                while (k < tested[other].end) {
                    const Vector3 way = lanes[other][k] - lanes[own][i];
                    const float distance = way.Length();
                    if (distance < least) {
                        failure = Format("{0} {1}/{2} at {3}/{4}: {5:F1} apart, {6:F1} in height",
                                         isSelf ? "self" : "lanes", own, other, i, k, distance, Abs(way.y));
                        return false;
                    }
                    // At a distance of 50 and a least of 11, points less than 39 further along
                    // cannot be too near. The search resumes one point before the first that
                    // reaches 39, and k + 1 keeps it moving where the leap is short.
                    k = Max(k + 1, IndexAt(arcs, arcs[k] + distance - least) - 1);
                }
            }
    return true;
}

bool IntertwinedClearance::TrackClear(std::span<const LaneLine> lanes, const PointGrid& track, std::string& failure) {
    for (size_t lane = 0; lane < lanes.size(); ++lane) {
        const TestedLane tested(lanes[lane]);
        for (int i = tested.first; i < tested.end; ++i) {
            if (!track.AnyWithin(lanes[lane][i], TrackClearance)) continue;
            failure = Format("track lane {0} at {1}/{2}", lane, i, lanes[lane].size());
            return false;
        }
    }
    return true;
}

// Thins a line to points at least TrackSampleSpacing apart along it, but keeps its first and last
// whatever the spacing. An empty line adds nothing.
void IntertwinedClearance::AddLine(PointGrid& track, const LaneLine& line) {
    float since = 0;
    for (size_t i = 0; i < line.size(); ++i) {
        if (i > 0) since += Distance(line[i - 1], line[i]);
        if (i > 0 && i + 1 < line.size() && since < TrackSampleSpacing) continue;
        track.Add(line[i]);
        since = 0;
    }
}

void IntertwinedClearance::AddLanes(PointGrid& track, std::span<const LaneLine> lanes) {
    for (const LaneLine& lane : lanes) AddLine(track, lane);
}

}  // namespace flumeway
