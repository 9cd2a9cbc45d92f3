/*
 * Gives the plain bots' singleton an empty field list and holds its start and stop calls.
 */
#include "game/race/flow/bots/RubberBandingManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(RubberBandingManager)

void RubberBandingManager::StartRace() { NOT_BUILT_YET(); }
void RubberBandingManager::StopRace() { NOT_BUILT_YET(); }

}  // namespace flumeway
