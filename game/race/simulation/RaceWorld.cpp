/*
 * Steps riders on tubes and bodies in flight, and packs record handles into the 64-bit tag by
 * which a collision body names its owner.
 */
#include "game/race/simulation/RaceWorld.h"

#include "game/race/simulation/SlideFlightWorld.h"
#include "game/race/simulation/SlideRiderMath.h"

namespace flumeway {

void RaceWorld::StepFixed() {
    racers.Each([&](Handle<Racer>, Racer& racer) {
        SlideRider& rider = racer.Rider;
        // A racer whose tube is not found keeps its last pose.
        if (const SlideTube* const tube = tubes.Find(rider.Tube))
            racer.Pose =
                SlideRiderMath::Step(rider, *tube, collisions, timestep, rider.Moving ? rider.Speed * timestep : 0);
    });
}

void RaceWorld::ScheduleFlightBuild() { collisions.Update(); }

void RaceWorld::StepFlight() {
    racers.Each([&](Handle<Racer>, Racer& racer) { SlideFlightWorld::Step(racer.Flyer, *this); });
}

void RaceWorld::Clear() {
    tubes.Clear();
    surfaces.Clear();
    proxies.Clear();
    racers.Clear();
    lanes.clear();
    collisions.Clear();
    // Queries answer from the last update; without this one they would still meet the bodies just
    // cleared.
    collisions.Update();
    ++structure;
}

BodyOwner BodyOwner::Of(const engine::Body& body) {
    // Generation above, index below: 0x8000000300000005 is proxy 5 of generation 3, and without
    // the top bit surface 5. Generations must therefore stay below 2^31.
    const uint32_t index = uint32_t(body.user), generation = uint32_t(body.user >> 32);
    if (generation & ProxyBit) return {.proxy = {index, generation & ~ProxyBit}};
    return {.surface = {index, generation}};
}

uint64_t BodyOwner::User() const {
    return proxy ? uint64_t(proxy.generation | ProxyBit) << 32 | proxy.index
                 : uint64_t(surface.generation) << 32 | surface.index;
}

}  // namespace flumeway
