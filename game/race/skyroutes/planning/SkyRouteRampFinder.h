// Jumps off the lip of a cut tube, over the gap and onto the slide below, that nobody steers. The best one comes first.
#pragma once

#include "game/race/skyroutes/planning/SkyRoutePlanning.h"

namespace flumeway {

class SkyRouteRampFinder {
public:
    explicit SkyRouteRampFinder(const SkyRoutePlanning& planning) : planning(planning) {}
    SkyRoutePlan::Routes FindRampRoutes();

private:
    using Place = SkyRoutePlanning::Place;
    bool IsRampGap(const SkyLane& lane, int lip) const;
    std::shared_ptr<SkyRoute> TryBuildRampRoute(Place lip);
    int SimulateRampFlight(Place lip, engine::Vector3 velocity);  // the sample that it lands on; -1: none
    int TryFindTouchdown(Place lip, engine::Vector3 point) const;

    const SkyRoutePlanning& planning;
    std::vector<engine::Vector3> _arcBuffer;  // of the last flight
    engine::Vector3 _arrivalVelocity;
};

}  // namespace flumeway
