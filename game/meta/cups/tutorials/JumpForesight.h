// Foretells how a jump ends for somebody who has never jumped: over either rim, and then without steering.
#pragma once

#include "game/race/skyroutes/planning/FlightArcSimulator.h"
#include "game/race/skyroutes/planning/SkyLane.h"

namespace flumeway {

class CharController;

class JumpForesight {
public:
    JumpForesight();  // once the track is complete

    // Whether there is a slide to land on, wherever within so many seconds the rider leaves this one.
    bool HasLanding(const CharController& rider, float seconds) const;

private:
    bool LandsFrom(const SkyLaneSample& edge, float aside, const CharController& rider) const;

    SkyLane course;
    FlightArcParams flight;
    float takeOffSpeed = 0;  // metres per second, level
};

}  // namespace flumeway
