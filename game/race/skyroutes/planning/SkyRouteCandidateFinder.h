// Tries launches all along a lane and looks where they lead: over a bounce pad, onto the same slide further on, or
// into the pool. Each list that it gives has the best route first.
#pragma once

#include "game/race/skyroutes/planning/SkyRoutePlanning.h"

#include <optional>

namespace flumeway {

class SkyRouteCandidateFinder {
public:
    using Routes = SkyRoutePlan::Routes;
    explicit SkyRouteCandidateFinder(const SkyRoutePlanning& planning);

    Routes FindShortcuts(int lane);
    Routes FindPad(const SkyPadInfo& pad);
    Routes FindPool(int lane, const engine::Bounds& pool);  // the box of its water

private:
    struct Attempt {
        ESkyRouteKind kind;
        SkyRoutePlanning::Place launch;
        float yawRate = 0;
        const SkyPadInfo* pad = nullptr;
        const engine::Bounds* pool = nullptr;
        int landing = 0, padStep = 0;  // what came of it
    };
    using Refusal = std::optional<ESkyRouteRejection>;

    bool IsLaneUsable(int lane) const;
    void TryBuild(Attempt attempt, Routes& routes);
    Refusal SimulateNeutral(Attempt& attempt);
    Refusal CheckArc(const Attempt& attempt) const;
    bool IsInFinishZone(const Attempt& attempt) const;
    int TryFindLanding(const Attempt& attempt, engine::Vector3 point) const;  // -1: none
    std::shared_ptr<SkyRoute> CreateRoute(const Attempt& attempt) const;
    float GetCurveBonus(const Attempt& attempt, float& outerSign) const;

    const SkyRoutePlanning& planning;
    std::vector<engine::Vector3> _arcBuffer;  // of the last flight
    float _laneMinY = 0;
    float _yawLimit = 0;
    // Constant turns that are tried: straight first, then ever sharper, right before left.
    std::vector<float> _yawRates;
};

}  // namespace flumeway
