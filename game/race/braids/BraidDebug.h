// Switches that force lanes, for those who test them. They hold from the next track on.
#pragma once

#include "engine/core/Static.h"

#include <string>

namespace flumeway {

struct BraidDebug {
    static inline engine::Static<bool> ForceSection;              // a race without braids gets a single section
    static inline engine::Static<bool> ForceMultiLane;            // a single section becomes several
    static inline engine::Static<std::string> ForcedBraidId;      // that every section begins with; empty: none
    static inline engine::Static<float> ForcedStartFraction{-1};  // of the track; below 0: none
    static inline engine::Static<int> ForcedPlayerSlot{-1};       // the player's lane at splits; below 0: none
    static inline engine::Static<int> ForcedRaceNumber;           // that lanes are planned for; 0: the true one
};

struct IntertwinedDebug {
    static inline engine::Static<bool> ForceRace;
    static inline engine::Static<bool> ForceForks;
};

}  // namespace flumeway
