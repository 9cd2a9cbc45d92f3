// What the skyline cup changes about a race.
#pragma once

#include <cstdint>

namespace flumeway {

struct SkylineCupRuntime {
    static void ResetRace();
    static uint32_t PinnedSeed();  // of the next level; 0: none
};

}  // namespace flumeway
