// A stretch of track as one line of points, which lanes are laid along. Lanes beside it need room in its bends, so
// turns that are too tight are drawn anew.
#pragma once

#include "game/race/braids/geometry/LaneLine.h"

namespace flumeway {

struct CentreLine {
    static constexpr float MinPlanRadius = 28;

    LaneLine points;
    std::vector<float> along;      // in the plan, to each point
    std::vector<int> pieceStarts;  // the point where each piece of track begins, and the last one

    static CentreLine Resample(std::span<const LaneLine> pieces);

    float Length() const { return along.back(); }
    float MinRadius() const;
    PlanLine PlanTangents() const;
    std::vector<float> RightCurvature(const PlanLine& tangents) const;  // above 0 in bends to the right

    CentreLine WidenTightTurns(engine::Vector2 startHeading) const;
    // Pieces that are falls keep their shape, and only move with what lies before them.
    CentreLine WidenAroundFalls(engine::Vector2 startHeading, const std::vector<bool>& fallPieces) const;
};

}  // namespace flumeway
