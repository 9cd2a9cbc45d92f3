// The shapes of lanes that go their own way beside the track. Each is drawn in the plan, resampled to about a unit a
// point and lifted to its heights; MatchEndSlopes and LimitGrade then make its descent fit to ride.
#pragma once

#include "game/race/braids/geometry/LaneLine.h"

#include <optional>

namespace flumeway {

struct DownhillShortcutGeometry {
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;

    static constexpr float MaxDownhillGradeDegrees = 62;
    static constexpr float MaxDownhillGrade = 1.8807262f;

    // How far a curve keeps to the heading at its start, and to that at its end.
    struct Handles {
        float out = 0;
        float in = 0;
    };

    // Plans.
    static PlanLine Hermite(Vector2 from, Vector2 fromHeading, Vector2 to, Vector2 toHeading, Handles handles,
                            int steps);
    static PlanLine ResamplePlan(const PlanLine& line);  // to points at most a unit apart
    static PlanLine Chaikin(PlanLine line, int iterations);
    static Vector2 OffsetAt(const PlanLine& line, int index, float toTheRight);
    static float MinRadius(const PlanLine& line);  // endless for a straight or very short one
    static float PlanRadius(const LaneLine& lane) { return MinRadius(LaneLines::Plan(lane)); }
    static float MaxRightOf(const LaneLine& lane, Vector3 origin, Vector2 heading);

    // Heights.
    static LaneLine WithHeights(const PlanLine& line, float fromY, float toY);
    static float SteepestGrade(const LaneLine& lane);
    static void MatchEndSlopes(LaneLine& lane, float startSlope, float endSlope);
    // Moves what is too steep to where there is room, sparing `keep` at each end if it can. False, and the lane
    // unchanged, where there is none.
    static bool LimitGrade(LaneLine& lane, float maxGrade, float keep);
    // The same for the drop that leads to each point, with a cap for each.
    static bool LimitDrops(std::vector<float>& drops, const std::vector<float>& caps, const std::vector<float>& along,
                           float keep);
    // Both, for a lane between two ends.
    static bool FitDescent(LaneLine& lane, const LaneEnd& start, const LaneEnd& end, float keep);
    static LaneLine Tangents(const LaneLine& lane, Vector3 startDirection, Vector3 endDirection);

    // Lanes. Only the headings of the ends count here.
    static LaneLine SideLane(const LaneEnd& start, const LaneEnd& end, Handles handles);
    // The curve that turns most gently, and of those the shortest.
    static LaneLine Bridge(const LaneEnd& from, const LaneEnd& to, float& minRadius);

    struct Serpentine {
        Handles handles;
        float bow = 0;        // of the whole lane, to the right
        float amplitude = 0;  // of its wiggles
        int bends = 0;
        float fade = 0;  // over this much at each end, both die away
    };
    static LaneLine SerpentineLane(const LaneEnd& start, const LaneEnd& end, const Serpentine& shape);

    struct Swing {
        float lead = 0;   // straight on from the start
        float reach = 0;  // further ahead, to the widest point
        float width = 0;
        float tail = 0;  // straight into the end
        bool toTheLeft = false;
    };
    static LaneLine SwingLane(const LaneEnd& start, const LaneEnd& end, const Swing& shape);

    // A turn to the right, a link, a run beside the last part of another line, and in to the end.
    struct Outer {
        float turnRadius = 0;
        float turnDegrees = 0;
        Handles handles;  // of the link
        float side = 0;   // of the run, to the right of the line
        float parallelLength = 0;
        float rejoinLength = 0;  // over the last of that, it closes in ...
        float rejoinOffset = 0;  // ... to this distance
    };
    // None where the line is too short to run beside.
    static std::optional<LaneLine> OuterLane(const LaneEnd& start, const LaneLine& braidBase, Vector3 end,
                                             const Outer& shape);
};

}  // namespace flumeway
