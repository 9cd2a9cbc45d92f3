// The engine's one source of chance, for all that need not repeat with a race. Its whole state can be
// read, replaced and seeded: level generation borrows it that way.
#pragma once

#include "engine/core/Maths.h"

#include <cstdint>

namespace engine {

class Random {
public:
    struct State {
        uint32_t s[4] = {1, 2, 3, 4};
        bool operator==(const State&) const = default;
    };
    static State GetState();
    static void SetState(const State& state);
    static void Seed(int32_t seed);

    static int Range(int from, int to);        // without `to`; `from` when they are equal
    static float Range(float from, float to);  // both ends included
    static float Value() { return Range(0.0f, 1.0f); }
    static Vector2 InsideUnitCircle();
    static Vector3 InsideUnitSphere();
    static Vector3 OnUnitSphere();
    static uint32_t Bits();
};

}  // namespace engine
