// Ranges that designers set.
#pragma once

#include "engine/core/Random.h"
#include "engine/data/Fields.h"

namespace flumeway {

struct MinMaxPair {
    float Min = 0, Max = 0;

    float Clamp(float value) const { return value < Min ? Min : value > Max ? Max : value; }
    float RandomValue() const { return engine::Random::Range(Min, Max); }
    static const engine::FieldTable& Fields();
};

// Whole numbers out of a continuous range: Max itself comes up only when it is hit exactly.
struct MinMaxPairInt {
    float Min = 0, Max = 0;

    MinMaxPairInt() = default;
    MinMaxPairInt(int min, int max) : Min(float(min)), Max(float(max)) {}
    int Clamp(int value) const { return engine::FloorToInt(MinMaxPair{Min, Max}.Clamp(float(value))); }
    int RandomValue() const { return engine::FloorToInt(engine::Random::Range(Min, Max)); }
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
