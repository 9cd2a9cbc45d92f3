// The slingshot in scripts.
//
//     {"pull": 1}        takes the rider back by that share of the full pull and lets go; "aside": metres to the right
//                        at the pouch, "hold": true keeps the finger down
//     {"slingshot": 5}   a cheat: starts the mode at that pool; "stats": both levels, "tickets": so many,
//                        "steady": true takes the luck out of all further shots
//     {"until": "slingshot Landed"}      {"print": "slingshot"}
#pragma once

#include "engine/async/Task.h"

namespace flumeway {

struct SlingshotSteps {
    static void Add();
    static bool IsReadyToPull();
    static engine::Task<> Pull(float share, float aside = 0, bool holds = false);
};

}  // namespace flumeway
