// Flies the player along the race's planned routes, for scripts and tests:
//
//     {"route": 0, "seconds": 2}     puts the player before that route, takes off and steers as planned for so long
//     {"print": "routes"}            what was planned, and what of it is left
//     {"print": "route counts"}      how many of each kind, as one line of JSON; {"until": "routes"} are planned
#pragma once

#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

struct SkyRoutePilot {
    static void AddSteps();
    static float LaunchDistance(const SkyRoute& route);  // along the track
    static void Steer(const SkyRoute& route);            // in every frame of the flight
};

}  // namespace flumeway
