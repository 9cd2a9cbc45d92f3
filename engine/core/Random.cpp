/*
 * Draws numbers from one shared xorshift state; the same seed and the same order of calls give the
 * same results, and restoring a saved state replays them.
 */
#include "engine/core/Random.h"

#include "engine/core/Static.h"

namespace engine {
namespace {

Static<Random::State> state{Random::State{{0x9E3779B9u, 0x243F6A88u, 0xB7E15162u, 0x8AED2A6Bu}}};

}  // namespace

Random::State Random::GetState() { return *state; }
void Random::SetState(const State& value) { *state = value; }

void Random::Seed(int32_t seed) {
    uint32_t word = uint32_t(seed);
    for (uint32_t& s : state->s) {
        s = word;
        word = word * 1812433253u + 1;
    }
    // From all zeros Bits would give nothing but zeros.
    if (!(state->s[0] | state->s[1] | state->s[2] | state->s[3])) state->s[0] = 1;
}

uint32_t Random::Bits() {  // xorshift with 128 bits of state
    uint32_t* const s = state->s;
    uint32_t t = s[0] ^ s[0] << 11;
    s[0] = s[1];
    s[1] = s[2];
    s[2] = s[3];
    return s[3] = s[3] ^ s[3] >> 19 ^ t ^ t >> 8;
}

int Random::Range(int from, int to) {
    if (from == to) return from;
    // Range(5, 2) has low 3 and count 3, giving 3 to 5. The 64 bits keep the difference of far
    // ends from overflowing.
    const int64_t low = from < to ? from : int64_t(to) + 1;  // turned round: still without `to`
    const int64_t count = from < to ? int64_t(to) - from : int64_t(from) - to;
    return int(low + int64_t(uint64_t(Bits()) % uint64_t(count)));
}

float Random::Range(float from, float to) {
    // Both ends can come up: t = 0 gives the second, t = 1 the first.
    const float t = float(Bits() & 0x7FFFFFu) / float(0x7FFFFF);
    return t * from + (1.0f - t) * to;
}

Vector2 Random::InsideUnitCircle() {
    // Area grows with the square of the radius: without the root, points would crowd at the
    // centre.
    const float angle = Range(0.0f, 2 * Pi), radius = Sqrt(Value());
    return {Cos(angle) * radius, Sin(angle) * radius};
}
Vector3 Random::OnUnitSphere() {
    const float y = Range(-1.0f, 1.0f), angle = Range(0.0f, 2 * Pi), radius = Sqrt(Max(0.0f, 1 - y * y));
    return {Cos(angle) * radius, y, Sin(angle) * radius};
}
Vector3 Random::InsideUnitSphere() {
    const Vector3 direction = OnUnitSphere();
    // Volume grows with the cube, hence the cube root.
    return direction * Pow(Value(), 1.0f / 3);
}

}  // namespace engine
