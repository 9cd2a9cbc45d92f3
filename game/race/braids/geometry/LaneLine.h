// Lanes before they are tubes: rows of points about a unit apart. Their plan is what one sees from above, (x, z); a
// heading is a direction in the plan, a slope the height gained for each unit of plan, a grade the height lost.
#pragma once

#include "engine/core/Maths.h"

#include <span>
#include <vector>

namespace flumeway {

using LaneLine = std::vector<engine::Vector3>;
using PlanLine = std::vector<engine::Vector2>;

// Where a lane begins or ends, and the way that riders go there.
struct LaneEnd {
    engine::Vector3 position;
    engine::Vector3 direction;
};

namespace LaneLines {

inline constexpr float JunctionGrade = 0.05f;  // at which tubes and junctions meet

inline float Smoothstep(float t) {
    t = engine::Clamp01(t);
    return t * t * (3 - 2 * t);
}
inline engine::Vector2 Right(engine::Vector2 heading) { return {heading.y, -heading.x}; }
inline engine::Vector3 AtHeight(engine::Vector2 plan, float y) { return {plan.x, y, plan.y}; }
inline float PlanDistance(engine::Vector3 a, engine::Vector3 b) { return Distance(a.XZ(), b.XZ()); }
inline engine::Vector2 PlanHeading(engine::Vector3 direction) { return direction.XZ().Normalized(); }
inline engine::Vector3 JunctionDirection(engine::Vector2 heading) {
    return AtHeight(heading, -JunctionGrade).Normalized();
}
float Slope(engine::Vector3 direction);  // 0 for an upright one

PlanLine Plan(const LaneLine& lane);
float PlanLength(const LaneLine& lane);
float PlanLength(std::span<const LaneLine> lines);
engine::Vector2 StartHeading(const LaneLine& line);
engine::Vector2 EndHeading(const LaneLine& line);

// The way from the start to each point.
std::vector<float> Along(const PlanLine& line);
std::vector<float> PlanAlong(const LaneLine& lane);
std::vector<float> Arcs(const LaneLine& lane);            // with the heights
int IndexAt(const std::vector<float>& along, float way);  // the first that reaches it, else the last

// Of the circle through three points; endless where they lie in a row.
float Circumradius(engine::Vector2 a, engine::Vector2 b, engine::Vector2 c);

// Cuts a lane into a piece for each weight. Piece k runs from point starts[k] to point starts[k + 1].
std::vector<int> PieceStartsByWeights(const LaneLine& lane, std::span<const float> weights);
std::vector<LaneLine> SplitByWeights(const LaneLine& lane, std::span<const float> weights);

// The least distance between every second point of both, without `skip` at each end of the lane. It answers as soon
// as it is below `stopBelow`.
float ClosestApproach(const LaneLine& lane, const LaneLine& others, float skip, float stopBelow = 0);

}  // namespace LaneLines
}  // namespace flumeway
