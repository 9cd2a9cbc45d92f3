// Flight routes of the race's track, for the generator that lays it.
#pragma once

namespace flumeway {

class SceneManager;

class TrackSkyRoutes {
public:
    explicit TrackSkyRoutes(SceneManager& track) : track(track) {}
    void EnsureSkyRoutePlanningHooks();
    void EnsureSkyRouteRaceDeliverySubscription();
    void RemoveSkyRouteEventHooks();
    void ClearSkyRoutes();  // at the start of every deletion of the track

private:
    [[maybe_unused]] SceneManager& track;
};

}  // namespace flumeway
