// What a new flight may change of a route, to put it back exactly where that flight is no good.
#pragma once

#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

// Copies the parts of a route that a new flight may overwrite, and writes them back on request.
// Capture and Restore run through the same list in Each, so the two cannot cover different fields.
// Fields that are not listed, such as the score and the launch data, stay as the route has them.
class SkyRouteSnapshot {
public:
    static SkyRouteSnapshot Capture(const SkyRoute& route) {
        SkyRouteSnapshot snapshot;
        snapshot.Each(route, [](auto& kept, const auto& value) { kept = value; });
        return snapshot;
    }
    void Restore(SkyRoute& route) {
        Each(route, [](const auto& kept, auto& value) { value = kept; });
    }

private:
    // The kept field always comes first and the route's second; the visitor decides which way to
    // copy. A further field needs a member and a line here.
    void Each(auto& route, auto visit) {
        visit(_neutralArc, route.neutralArc);
        visit(_band, route.band);
        visit(_landingPosition, route.landingPosition);
        visit(_exitForward, route.exitForward);
        visit(_arcLength, route.arcLength);
        visit(_items, route.items);
        visit(_patternId, route.patternId);
        visit(_airItems, route.airItems);
        visit(_airEvents, route.airEvents);
        visit(_landingSampleIndex, route.landingSampleIndex);
        visit(_skippedTrack, route.skippedTrack);
    }

    std::vector<engine::Vector3> _neutralArc;
    // Only the pointer is kept, so Restore brings back the same band object, not a copy.
    std::shared_ptr<const SkyArcBand> _band;
    engine::Vector3 _landingPosition, _exitForward;
    float _arcLength = 0;
    std::vector<SkyRouteItem> _items;
    ESkyPatternId _patternId = ESkyPatternId::LINE;
    std::vector<SkyRouteAirItem> _airItems;
    std::vector<SkyRouteAirEvent> _airEvents;
    int _landingSampleIndex = 0;
    float _skippedTrack = 0;
};

}  // namespace flumeway
