/*
 * Keeps a level's random sequence apart from the engine's by swapping the generator's state. The
 * outermost scope saves the engine's state and loads the level's, and its end does the reverse, so
 * the next scope goes on where this one stopped. Derived values are hashed from the seed and touch
 * neither state.
 */
#include "game/race/track/LevelRandom.h"

#include "engine/core/Random.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"

namespace flumeway {

using engine::Random;

namespace {

struct State {
    uint32_t seed = 0;
    Random::State _levelState;  // where the level's sequence stands while no scope is open
    Random::State _outerState;  // the engine's own, while one is
    int _depth = 0;
    uint32_t _counter = 0;
};
engine::Static<State> state;

}  // namespace

uint32_t LevelRandom::Seed() { return state->seed; }

uint64_t LevelRandom::Mix(uint64_t x) {
    x += 0x9E3779B97F4A7C15u;
    x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9u;
    x = (x ^ x >> 27) * 0x94D049BB133111EBu;
    return x ^ x >> 31;
}

uint32_t LevelRandom::NewSeed() {
    const uint64_t count = ++state->_counter;
    // The counter fills the upper half, so two calls within one tick still hash different inputs,
    // though their seeds may coincide.
    return uint32_t(Mix(uint64_t(engine::Time::UtcTicks()) ^ count << 32) % PoolSize) + 1;
}

void LevelRandom::Set(uint32_t seed) {
    // An open scope has the engine's state parked in _outerState, which would be lost if it didn't
    // go back first.
    if (state->_depth > 0) Random::SetState(state->_outerState);
    state->_depth = 0;
    // 1000 stays 1000 and 1001 becomes 1; 0 wraps around to 4294967295 and becomes 296.
    state->seed = (seed - 1) % PoolSize + 1;
    const Random::State before = Random::GetState();
    Random::Seed(int32_t(uint32_t(Mix(state->seed))));
    state->_levelState = Random::GetState();
    Random::SetState(before);
}

void LevelRandom::Open() {
    if (state->_depth++ > 0) return;
    state->_outerState = Random::GetState();
    Random::SetState(state->_levelState);
}

void LevelRandom::Close() {
    if (state->_depth == 0 || --state->_depth > 0) return;
    state->_levelState = Random::GetState();
    Random::SetState(state->_outerState);
}

int LevelRandom::Derive(uint32_t salt, int minInclusive, int maxExclusive) {
    if (maxExclusive <= minInclusive) return minInclusive;
    const uint64_t x = Mix(uint64_t(state->seed) << 32 | salt);
    return int(uint32_t(minInclusive) + uint32_t(x % (uint32_t(maxExclusive) - uint32_t(minInclusive))));
}

}  // namespace flumeway
