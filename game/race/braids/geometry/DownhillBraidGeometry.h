// Turns a stretch of track into three lanes beside each other: they begin on the exits of a split, drop as steeply as
// is asked and can be ridden, and end side by side where the merge will stand. Lanes are told by the slot that they
// begin in, from the left.
#pragma once

#include "game/race/braids/geometry/LaneLine.h"

#include <array>
#include <optional>

namespace flumeway {

enum class DownhillBraidPattern {
    Stagger = 0,   // each lane drops a storey at a place of its own
    Cascade = 1,   // one side lane dives below the centre one, and they change places
    Distinct = 2,  // nothing: only the centre lane is used
};

struct DownhillBraidStrands {
    std::array<LaneLine, 3> Lanes;  // with equally many points
    std::vector<int> PieceStarts;   // the point where each replaced piece begins, and the last one
    float ExtraDrop = 0;            // of their end below that of the replaced track
    std::array<int, 3> EndSlots{0, 1, 2};
    engine::Vector3 EndDirection;  // that all three must have at their ends for a merge to fit

    int PieceCount() const { return int(PieceStarts.size()) - 1; }
};

struct DownhillBraidGeometry {
    static constexpr float MinPlanLength = 120;

    struct Request {
        std::span<const LaneLine> pieces;  // their centre lines, in riding order
        std::array<engine::Vector3, 3> exits;
        DownhillBraidPattern pattern = DownhillBraidPattern::Stagger;
        bool mirrored = false;
        float targetSlope = 0;  // mean drop for each unit of plan; what the track has already counts
        bool widenTightTurns = true;
        std::vector<bool> fallPieces;  // waterfalls: they stay as they are, and patterns pause in them
        float maxGradeDegrees = 62;
        std::array<bool, 3> isLaid{true, true, true};  // by slot; the others are only there to measure by
    };

    // None where the stretch is too short, its drop too much for its length, or a lane too crooked to be ridden.
    static std::optional<DownhillBraidStrands> Build(const Request& request);
    // With the steepest slope that builds in place of the request's; 0 where none does.
    static std::optional<DownhillBraidStrands> BuildSteepest(const Request& request, float& slope);
};

}  // namespace flumeway
