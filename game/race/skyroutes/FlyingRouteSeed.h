// The seed of a race's flight routes: another one for each plan, also on the same track.
#pragma once

#include <cstdint>

namespace flumeway {

struct FlyingRouteSeed {
    static uint32_t ForRace(uint32_t levelSeed);  // never 0
    static uint32_t Finalize(uint64_t x);
};

}  // namespace flumeway
