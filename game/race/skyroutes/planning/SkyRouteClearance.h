// Keeps flights and what hangs along them away from the slides. A slide is a row of samples here: open ones are balls,
// closed ones upright cylinders up to their roof.
#pragma once

#include "game/race/skyroutes/planning/SkyLane.h"
#include "game/race/track/PointGrid.h"

#include <span>

namespace flumeway {

class SkyRouteClearance {
public:
    using Lanes = std::span<const SkyLane>;
    using Points = std::span<const engine::Vector3>;
    using Samples = std::span<const SkyLaneSample>;
    SkyRouteClearance(Lanes lanes, float clearance, int exemptSamples, float minAirborneClearance,
                      Samples sideStrands = {});

    // Of a flight along one lane; the others are points.
    bool IsArcClear(int lane, int launch, int landing, Points arc) const;
    bool IsPointClear(int lane, int launch, int landing, engine::Vector3 point) const;
    // Of a flight from one lane to any. It may leave and reach its slides, but not inside a tunnel.
    bool IsArcClearBetween(int launchLane, int launch, int landingLane, int landing, Points arc) const;
    bool IsPointClearBetween(int launchLane, int launch, int landingLane, int landing, engine::Vector3 point) const;
    // Of a thing in the air: nothing hangs lower than `minHeight` above a slide.
    bool IsItemClear(engine::Vector3 point, float minHeight, float clearRadius) const;

private:
    void BuildOtherLaneGrids();
    bool IsClearOfSideStrands(Points arc) const;
    bool IsBlockedBy(const SkyLaneSample& sample, engine::Vector3 point) const;
    bool IsInsideTunnel(const SkyLaneSample& sample, engine::Vector3 point, float roofMargin) const;
    bool IsItemBlockedBy(const SkyLaneSample& sample, engine::Vector3 point, float minHeight, float clearRadius) const;
    float RadiusOf(const SkyLaneSample& tunnel) const { return engine::Max(_clearance, tunnel.roofHeight); }

    const Lanes _lanes;                      // of whoever plans, who outlives this
    const Samples _sideStrands;              // likewise
    std::vector<PointGrid> _otherLaneGrids;  // for each lane all samples of the others; none with a single lane
    const float _clearance;
    const int _exemptSamples;
    const float _minAirborneClearance;
};

}  // namespace flumeway
