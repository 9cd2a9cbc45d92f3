// Flies a route again whose air items make the rider faster, and finds it a new landing: where it comes down by
// itself, or else a place further along the slide to steer to.
#pragma once

#include "game/race/skyroutes/planning/SkyRoutePlanning.h"

#include <optional>

namespace flumeway {

class SkyRouteAirRefly {
public:
    using Events = std::vector<SkyRouteAirEvent>;
    explicit SkyRouteAirRefly(const SkyRoutePlanning& planning) : planning(planning) {}

    // The last event is the newest. False, with a reason counted and the old events, where no flight is any good; the
    // route's items no longer fit after a success.
    bool TryRefly(SkyRoute& route, const Events& events);
    int GetTargetIndex(int landingIndex, int attempt) const;

private:
    struct Landings {  // that an attempt accepts, as samples of the lane
        const SkyLane& lane;
        int first = 0, last = 0;
    };
    struct Flight {
        std::vector<engine::Vector3> arc;
        engine::Vector3 launchVelocity, arrivalVelocity;
        int landing = 0;
    };
    const SkyLane* TryGetLanding(const SkyRoute& route) const;
    SkyRouteAirEvent Retarget(const SkyRoute& route, const SkyRouteAirEvent& boost, const SkyLaneSample& target) const;
    std::optional<ESkyAirRefusal> TryFly(const SkyRoute& route, const Landings& landings, Flight& flight) const;
    bool TryFlyToLanding(const SkyRoute& route, const Landings& landings, Flight& flight) const;
    int FindLandedSample(const SkyRoute& route, const Landings& landings, engine::Vector3 point) const;  // -1: none
    bool IsArcClear(const SkyRoute& route, const Flight& flight) const;
    void Commit(SkyRoute& route, const SkyLane& lane, Flight& flight) const;

    const SkyRoutePlanning& planning;
};

}  // namespace flumeway
