/*
 * Passes physics steps on to the race simulation, which is shut down when the first driver is
 * destroyed.
 */
#include "game/race/simulation/DotsRaceDriver.h"

#include "game/race/simulation/DotsRaceSimulation.h"

namespace flumeway {

FIELDS(DotsRaceDriver)
FIELDS(DotsRaceLateDriver)

void DotsRaceDriver::OnPhysicsStep() { DotsRaceSimulation::FixedStep(); }
void DotsRaceDriver::OnDestroy() { DotsRaceSimulation::Shutdown(); }
void DotsRaceLateDriver::OnPhysicsStep() { DotsRaceSimulation::FlightStep(); }

}  // namespace flumeway
