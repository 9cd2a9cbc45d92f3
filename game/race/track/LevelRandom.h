// The seed that a level is built from, and the sequence of chance that belongs to it.
#pragma once

#include <cstdint>

namespace flumeway {

class LevelRandom {
public:
    static uint32_t Seed();  // 1 to 1000; 0: none
};

}  // namespace flumeway
