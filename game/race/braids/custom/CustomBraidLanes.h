// Authored lanes end wherever their last pieces do. This finds a place for their merge that all can reach, and the
// closers that lead there. Problems are texts for whoever authors the level; an empty one is none.
#pragma once

#include "game/race/braids/catalog/BraidPlanner.h"
#include "game/race/braids/geometry/LaneLine.h"
#include "game/race/track/CustomLevelData.h"

#include <functional>

namespace flumeway {

struct CustomBraidMergeFrame {
    engine::Vector3 Origin;  // its centre entry
    engine::Vector2 Forward;

    LaneEnd Entry(int slot) const;
};

struct CustomBraidCloser {
    LaneLine Points;  // none where the lane ends on its entry already
    engine::Vector3 EndDirection;
    float MinRadius = engine::Infinity;
    float Rise = 0;
    bool WithinGrade = true;

    bool IsNeeded() const { return !Points.empty(); }
    bool Climbs() const { return Rise > 0.001f; }
};

struct CustomBraidLanes {
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;
    using Ends = std::array<std::optional<LaneEnd>, 3>;                 // by slot; none where there is no lane
    using KnownElementTest = std::function<bool(std::string_view id)>;  // empty: all are

    static constexpr int LaneCount = 3;
    static constexpr int LaneAnchorBase = 1000;  // the number of the first lane element, for what stands on it
    static constexpr float CloserMinRadius = 28;
    static constexpr std::string_view JumpStartId = "Tube cut start";

    static bool LanePresent(const BraidPlan& plan, int slot);  // in its split and its merge
    static const char* LaneName(int slot) { return slot == 0 ? "left" : slot == 2 ? "right" : "centre"; }
    static Vector2 PlanHeading(Vector3 direction, Vector2 fallback);
    static Vector2 Rotate(Vector2 heading, float yaw);
    static float YawBetween(Vector2 from, Vector2 to);

    static CustomBraidMergeFrame ManualMerge(Vector3 splitExit, Vector2 splitHeading, Vector3 offset, float yaw);
    static void ToManual(const CustomBraidMergeFrame& frame, Vector3 splitExit, Vector2 splitHeading, Vector3& offset,
                         float& yaw);
    static CustomBraidMergeFrame AutoMerge(const Ends& ends, Vector2 splitHeading);  // as near as closers allow

    static CustomBraidCloser BuildCloser(const LaneEnd& from, const LaneEnd& to);
    static std::string CloserProblem(const CustomBraidCloser& closer);

    struct Closers {
        CustomBraidMergeFrame frame;
        std::array<CustomBraidCloser, 3> ofSlot;
        std::string problem;        // the first of them
        std::string manualProblem;  // why the authored merge was not used
    };
    static Closers BuildClosers(const CustomBraidMergeFrame& frame, const Ends& ends);
    static Closers PlanClosers(const BraidSectionPlacement& placement, const Ends& ends, const LaneEnd& splitExit,
                               bool fallBackToAuto);

    // What is wrong with a section's lanes as data. Without a plan they are not compared with split and merge.
    static std::vector<std::string> Validate(const BraidSectionPlacement& placement, const KnownElementTest& isKnown,
                                             const BraidPlan* plan);
};

}  // namespace flumeway
