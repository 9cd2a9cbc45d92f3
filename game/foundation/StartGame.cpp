/*
 * Lets TrackFlight add its steps first and RaceWorldView after it.
 */
#include "game/foundation/StartGame.h"

#include "engine/core/Log.h"
#include "game/debug/RaceWorldView.h"
#include "game/debug/TrackFlight.h"

namespace flumeway {

void StartGame() {
    TrackFlight::AddSteps();
    RaceWorldView::AddSteps();
    NOT_BUILT_YET();
}

}  // namespace flumeway
