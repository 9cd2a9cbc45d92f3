// A range of numbers that designers set.
#pragma once

#include "engine/core/Random.h"
#include "engine/data/Fields.h"

namespace flumeway {

struct MinMaxPair {
    float Min = 0, Max = 0;

    float Clamp(float value) const { return value < Min ? Min : value > Max ? Max : value; }
    float RandomValue() const { return engine::Random::Range(Min, Max); }  // both ends included
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
