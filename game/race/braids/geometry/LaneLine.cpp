/*
 * Measures lanes and cuts them into pieces. Summed builds the running lengths, in the plan or with
 * heights, and IndexAt turns a length back into a point; the two must use the same kind of length.
 * PieceStartsByWeights and SplitByWeights rest on that pair, and ClosestApproach uses it to leave
 * out the ends.
 */
#include "game/race/braids/geometry/LaneLine.h"

#include <algorithm>
#include <numeric>

namespace flumeway::LaneLines {

using namespace engine;

namespace {

constexpr size_t HeadingPoints = 3;

template <class Point, class Measure>
std::vector<float> Summed(const std::vector<Point>& points, Measure measure) {
    std::vector<float> along(points.size());
    for (size_t i = 1; i < points.size(); ++i) along[i] = along[i - 1] + measure(points[i - 1], points[i]);
    return along;
}

}  // namespace

float Slope(Vector3 direction) {
    const float run = direction.XZ().Length();
    return run > 1e-6f ? direction.y / run : 0;
}

PlanLine Plan(const LaneLine& lane) {
    PlanLine plan(lane.size());
    std::transform(lane.begin(), lane.end(), plan.begin(), [](Vector3 point) { return point.XZ(); });
    return plan;
}

float PlanLength(const LaneLine& lane) {
    float length = 0;
    for (size_t i = 1; i < lane.size(); ++i) length += PlanDistance(lane[i - 1], lane[i]);
    return length;
}

float PlanLength(std::span<const LaneLine> lines) {
    float length = 0;
    for (const LaneLine& line : lines) length += PlanLength(line);
    return length;
}

Vector2 StartHeading(const LaneLine& line) { return PlanHeading(line[Min(HeadingPoints, line.size() - 1)] - line[0]); }

Vector2 EndHeading(const LaneLine& line) {
    return PlanHeading(line.back() - line[line.size() - 1 - Min(HeadingPoints, line.size() - 1)]);
}

std::vector<float> Along(const PlanLine& line) {
    return Summed(line, [](Vector2 a, Vector2 b) { return Distance(a, b); });
}

std::vector<float> PlanAlong(const LaneLine& lane) { return Summed(lane, PlanDistance); }

std::vector<float> Arcs(const LaneLine& lane) {
    return Summed(lane, [](Vector3 a, Vector3 b) { return Distance(a, b); });
}

// The last entry is kept out of the search, so a way beyond the end gives the last index and not
// one past it. For 0, 1, 2.5 a way of 1.2 gives 2, and so does 9. The list must not be empty.
int IndexAt(const std::vector<float>& along, float way) {
    return int(std::lower_bound(along.begin(), along.end() - 1, way) - along.begin());
}

// The product of the three sides over four times the area, and doubledArea is twice the area.
// Corners (0, 0), (1, 0) and (0, 1) give 1.414 / 2, about 0.71.
float Circumradius(Vector2 a, Vector2 b, Vector2 c) {
    const Vector2 ab = b - a, ac = c - a;
    const float doubledArea = Abs(ab.x * ac.y - ab.y * ac.x);
    return doubledArea > 1e-6f ? ab.Length() * ac.Length() * Distance(b, c) / (2 * doubledArea) : Infinity;
}

std::vector<int> PieceStartsByWeights(const LaneLine& lane, std::span<const float> weights) {
    const std::vector<float> along = PlanAlong(lane);
    const int count = int(weights.size()), last = int(lane.size()) - 1;
    const float sum = std::accumulate(weights.begin(), weights.end(), 0.0f);
    std::vector<int> starts(weights.size() + 1);
    starts.back() = last;
    float total = 0;
    for (int k = 1; k < count; ++k) {
        total += weights[k - 1];
        const int reached = IndexAt(along, total * along.back() / sum);
        // Each piece gets at least one step, and enough points are held back for the pieces still
        // to come, provided the lane has as many steps as there are weights. Eleven points a unit
        // apart with weights 1, 1, 2 aim at 2.5 and 5 and give the starts 0, 3, 5, 10.
        starts[k] = reached <= starts[k - 1] ? starts[k - 1] + 1 : Min(reached, last - (count - k));
    }
    return starts;
}

std::vector<LaneLine> SplitByWeights(const LaneLine& lane, std::span<const float> weights) {
    const std::vector<int> starts = PieceStartsByWeights(lane, weights);
    std::vector<LaneLine> runs;
    // The point at a cut belongs to both pieces, so they join without a gap.
    for (size_t k = 0; k < weights.size(); ++k)
        runs.emplace_back(lane.begin() + starts[k], lane.begin() + starts[k + 1] + 1);
    return runs;
}

float ClosestApproach(const LaneLine& lane, const LaneLine& others, float skip, float stopBelow) {
    const std::vector<float> along = PlanAlong(lane);
    float least = Infinity;
    // The others are no nearer to a point than to the one before it, less the step between the two.
    float atLeast = 0;
    Vector3 measuredAt;
    for (size_t i = 0; i < lane.size() && least >= stopBelow; i += 2) {
        if (along[i] < skip || along[i] > along.back() - skip) continue;
        // If the last point measured was 40 from the others and this one is 4 away from it, the
        // others are at least 36 off; with 30 already found, measuring is needless.
        if (atLeast - Distance(measuredAt, lane[i]) > least) continue;
        float square = Infinity;
        for (size_t k = 0; k < others.size(); k += 2) square = Min(square, (others[k] - lane[i]).LengthSquared());
        atLeast = Sqrt(square);
        measuredAt = lane[i];
        least = Min(least, atLeast);
    }
    return least;
}

}  // namespace flumeway::LaneLines
