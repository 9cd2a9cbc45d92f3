/*
 * Forwards the engine's physics steps to the two halves of the race simulation, and the first
 * driver's end to Shutdown.
 */
#include "game/race/bridge/DotsRaceDriver.h"

#include "game/race/bridge/DotsRaceSimulation.h"

namespace flumeway {

FIELDS(DotsRaceDriver)
FIELDS(DotsRaceLateDriver)

void DotsRaceDriver::OnPhysicsStep() { DotsRaceSimulation::FixedStep(); }
void DotsRaceDriver::OnDestroy() { DotsRaceSimulation::Shutdown(); }
void DotsRaceLateDriver::OnPhysicsStep() { DotsRaceSimulation::FlightStep(); }

}  // namespace flumeway
