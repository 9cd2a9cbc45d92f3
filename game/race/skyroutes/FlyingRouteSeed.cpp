/*
 * Folds the clock, the level's seed and a running count into 64 bits, then hashes these down to
 * 32.
 */
#include "game/race/skyroutes/FlyingRouteSeed.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"

namespace flumeway {

namespace {

engine::Static<uint32_t> SEED_COUNTER{0};  // tells plans of one clock tick apart

}  // namespace

uint32_t FlyingRouteSeed::ForRace(uint32_t levelSeed) {
    const uint64_t count = ++*SEED_COUNTER;
    // Shifts bind tighter than ^, so levelSeed covers bits 16 to 47 and the count starts at bit
    // 32.
    return Finalize(uint64_t(engine::Time::UtcTicks()) ^ uint64_t(levelSeed) << 16 ^ count << 32);
}

uint32_t FlyingRouteSeed::Finalize(uint64_t x) {
    constexpr uint64_t MIX_ADD = 0x9E3779B97F4A7C15, MIX_MUL_A = 0xBF58476D1CE4E5B9, MIX_MUL_B = 0x94D049BB133111EB;
    uint64_t z = x + MIX_ADD;
    z = (z ^ z >> 30) * MIX_MUL_A;
    z = (z ^ z >> 27) * MIX_MUL_B;
    const uint32_t seed = uint32_t(z ^ z >> 31);
    return seed == 0 ? 1 : seed;
}

}  // namespace flumeway
