// All that a rider does, by duty. Only riders look in here.
#pragma once

#include "game/race/riders/AirSteering.h"
#include "game/race/riders/RiderBoosts.h"
#include "game/race/riders/RiderBumps.h"
#include "game/race/riders/RiderCallbacks.h"
#include "game/race/riders/RiderFlights.h"
#include "game/race/riders/RiderJumps.h"
#include "game/race/riders/RiderLanding.h"
#include "game/race/riders/RiderPose.h"
#include "game/race/riders/RiderShark.h"
#include "game/race/riders/RiderSpeed.h"
#include "game/race/riders/TubeContacts.h"

namespace flumeway {

struct RaceTally;

struct RiderDuties {
    RiderDuties(CharController& rider, RaceTally& tally) : rider(rider), tally(tally) {}

    CharController& rider;
    RaceTally& tally;
    RiderCallbacks owner;  // is told
    TubeContacts tubes;    // that it touches

    // On the slide.
    RiderPose pose{rider, *this};
    RiderSpeed speed{rider, *this};
    RiderBoosts boosts{rider, *this};
    RiderShark shark{rider, *this};
    RiderBumps bumps{rider, *this};

    // Off it, and back.
    RiderJumps jumps{rider, *this};
    AirSteering air{rider, *this};
    RiderFlights flights{rider, *this};
    RiderLanding landing{rider, *this};
};

}  // namespace flumeway
