/*
 * Keeps the race world and its running flag; End lowers the flag before it empties the world, and
 * the time step outlives that.
 */
#include "game/race/simulation/RaceSimulationWorld.h"

#include "engine/core/Static.h"

namespace flumeway {

namespace {
engine::Static<RaceWorld> world;
engine::Static<bool> running;
}  // namespace

bool RaceSimulationWorld::IsRunning() { return *running; }
RaceWorld& RaceSimulationWorld::World() { return *world; }

void RaceSimulationWorld::Begin(float fixedStep) {
    world->timestep = fixedStep;
    running = true;
}

void RaceSimulationWorld::End() {
    running = false;
    world->Clear();
}

}  // namespace flumeway
