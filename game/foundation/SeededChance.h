// A yes or no that is the same for the same inputs, in every run and on every device. Each asker has a salt.
#pragma once

#include <cstdint>

namespace flumeway {

struct SeededChance {
    static bool Roll(uint32_t seed, int installSalt, uint32_t salt, float chance);
};

}  // namespace flumeway
