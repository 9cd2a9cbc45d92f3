#include "game/race/track/RacingLaneDescent.h"

#include "game/race/braids/geometry/DownhillShortcutGeometry.h"
#include "game/race/track/GenerationTuning.h"

#include <algorithm>
#include <array>

namespace flumeway {

using namespace engine;

namespace {

// Below 0: to the left.
constexpr std::array<float, 12> DescentRadii{-84, -64, -54, -46, -34, -24, 24, 34, 46, 54, 64, 84};
constexpr int DescentTurnStep = 15, DescentMostTurn = 720;       // degrees
constexpr std::array DescentStoreys{0.0f, 13.0f, 26.0f, 39.0f};  // left above the aim, where other slides end there
constexpr float DescentMostGrade = 0.8f;                         // over all; its middle is steeper
constexpr float DescentLengthCost = 0.15f;                       // metres off the aim that a metre of slide is worth
constexpr float DescentLeastGain = 2;                            // metres nearer to the aim than the finish alone
constexpr float DescentMostMiss = 50;                            // metres

struct DescentArc {
    float radius = 0;
    float turn = 0;  // radians, with the radius's sign
    float drop = 0;
    float cost = 0;

    float Length() const { return radius * turn; }
    Pose At(const Pose& start, float share) const {
        const float angle = turn * share;
        return {start.Point({radius * (1 - Cos(angle)), -drop * share, radius * Sin(angle)}),
                start.rotation * Quaternion::Euler(0, angle * RadiansToDegrees, 0)};
    }
};

// Those that end near the aim, the best first. One of no length stands for the finish alone.
std::vector<DescentArc> ArcsToAim(const RacingLaneDescent::Request& request, const Pose& start) {
    std::vector<DescentArc> arcs;
    const auto offer = [&](DescentArc arc) {
        const float miss = Distance(arc.At(start, 1).Point(request.finish.back()), request.aim);
        arc.cost += miss + DescentLengthCost * arc.Length();
        if (miss < DescentMostMiss) arcs.push_back(arc);
    };
    offer({.cost = -DescentLeastGain});
    const float tooHigh = start.Point(request.finish.back()).y - request.aim.y;
    for (const float radius : DescentRadii)
        for (int degrees = 2 * DescentTurnStep; degrees <= DescentMostTurn; degrees += DescentTurnStep)
            for (const float storey : DescentStoreys) {
                const DescentArc arc{radius, Sign(radius) * float(degrees) * DegreesToRadians, tooHigh - storey};
                if (arc.drop >= LaneLines::JunctionGrade * arc.Length() && arc.drop <= DescentMostGrade * arc.Length())
                    offer(arc);
            }
    std::ranges::stable_sort(arcs, {}, &DescentArc::cost);
    return arcs;
}

bool HasRoom(const RacingLaneDescent::Request& request, const LaneLine& descent, const Pose& end) {
    constexpr size_t Stride = 4;
    LaneLine way;
    for (size_t i = 0; i < descent.size(); i += Stride) way.push_back(descent[i]);
    for (size_t i = 0; i < request.finish.size(); i += Stride) way.push_back(end.Point(request.finish[i]));
    if (std::ranges::any_of(way, request.isTaken)) return false;
    const std::vector<float> along = LaneLines::Arcs(way);
    for (size_t i = 0; i < way.size(); ++i)
        for (size_t k = 0; along[i] - along[k] > GenerationTuning::LaneOwnRunway; ++k)
            if (Distance(way[i], way[k]) < GenerationTuning::LaneCrossClearance) return false;
    return true;
}

}  // namespace

std::optional<RacingLaneDescent> RacingLaneDescent::Find(const Request& request) {
    const Pose start{request.from.position, Quaternion::LookRotation(request.from.direction * Vector3(1, 0, 1))};
    for (const DescentArc& arc : ArcsToAim(request, start)) {
        const Pose end = arc.At(start, 1);
        if (request.isTaken(end.position) || request.isTaken(end.Point(request.finish.back()))) continue;
        RacingLaneDescent descent{{}, LaneLines::JunctionDirection((end.rotation * Vector3::Forward()).XZ())};
        const int steps = CeilToInt(arc.Length());
        for (int i = 0; steps > 0 && i <= steps; ++i)
            descent.points.push_back(arc.At(start, float(i) / float(steps)).position);
        DownhillShortcutGeometry::MatchEndSlopes(descent.points, LaneLines::Slope(request.from.direction),
                                                 -LaneLines::JunctionGrade);
        if (HasRoom(request, descent.points, end)) return descent;
    }
    return std::nullopt;
}

}  // namespace flumeway
