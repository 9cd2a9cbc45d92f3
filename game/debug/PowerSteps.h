// Steps of scripted runs for the powers.
//
//     {"power": "Freeze"}                    as if the player had collected it; also "Whirlpool"
//     {"charge": 2.5}                        sets the tier gauge; without tiers, adds so many points to the gauge
//     {"doubletap": true}
//     {"powers": {"Level": 9}, "coins": 5000, "gems": 50}
//                                            overwrites fields of the power tiers' progress; adds money
//     {"until": "power ready" | "power running" | "power over" | "power shark" | "power botshark" | "power tutorial"}
//     {"print": "powers"}
#pragma once

#include "engine/async/Task.h"

namespace flumeway {

struct PowerSteps {
    static void Add();
    static engine::Task<> DoubleTap();
    static bool AwaitsDoubleTap();   // the gauge is ready
    static bool IsHeldByTutorial();  // and the race all but stands still until then
};

}  // namespace flumeway
