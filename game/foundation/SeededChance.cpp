/*
 * Mixes the seed and both salts into a hash and compares it, as a fraction, with the chance.
 */
#include "game/foundation/SeededChance.h"

#include <bit>

namespace flumeway {

bool SeededChance::Roll(uint32_t seed, int installSalt, uint32_t salt, float chance) {
    if (chance <= 0) return false;
    if (chance >= 1) return true;
    uint32_t h = salt * 0x77E35E77u + seed * 0xCD266C89u + uint32_t(installSalt) * 0xF1852A33u + 0x863E3729u;
    // The xorshift below would keep a zero at zero for ever.
    h |= 1;
    h ^= h << 13;
    h ^= h >> 17;
    h ^= h << 5;
    // The top 23 bits become the mantissa of a float in [1, 2).
    return std::bit_cast<float>(h >> 9 | 0x3F800000u) - 1.0f < chance;
}

}  // namespace flumeway
