// The lean world that races run in, beside the scene: slides, racers and what they can touch. It knows nothing of
// the scene; the bridge (DotsRaceSimulation) fills it and carries its results back.
//
// The collision world answers as it stood at the last ScheduleFlightBuild: riders, sensors and gameplay queries of a
// step see the step before.
#pragma once

#include "engine/space/CollisionWorld.h"
#include "game/race/simulation/SlideFlyer.h"
#include "game/race/simulation/SlideRider.h"
#include "game/race/simulation/SlideTube.h"

namespace flumeway {

struct Racer {
    SlideRider Rider;
    SlideRiderPose Pose;
    SlideFlyer Flyer;
};

struct RaceWorld {
    Table<SlideTube> tubes;
    Table<SlideSurface> surfaces;
    Table<ContactProxy> proxies;
    Table<Racer> racers;
    std::vector<SlideLane> lanes;
    engine::CollisionWorld collisions;
    float timestep = 0.02f;
    int structure = 0;  // changes whenever a record comes or goes

    void StepFixed();  // along their tubes
    void ScheduleFlightBuild();
    void StepFlight();  // bodies in the air, and what every racer touches
    void Clear();
};

// Which record a body of the collision world stands for.
struct BodyOwner {
    Handle<SlideSurface> surface;
    Handle<ContactProxy> proxy;  // one of the two

    static BodyOwner Of(const engine::Body& body);
    uint64_t User() const;  // Body::user

private:
    static constexpr uint32_t ProxyBit = 1u << 31;
};

}  // namespace flumeway
