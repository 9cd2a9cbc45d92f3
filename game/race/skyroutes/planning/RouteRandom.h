// The chance that a plan of flight routes draws on: the same seed gives the same plan. One source for each plan.
#pragma once

#include <cstdint>

namespace flumeway {

class IRouteRandom {
public:
    virtual ~IRouteRandom() = default;
    virtual float Value() = 0;                // from 0, never 1
    virtual int Range(int from, int to) = 0;  // without `to`; `from`, and no draw, where nothing lies between
    virtual float Range(float from, float to) = 0;
};

class SystemRouteRandom final : public IRouteRandom {
public:
    explicit SystemRouteRandom(uint32_t routeSeed) : _random(routeSeed) {}
    float Value() override { return float(Next() >> 40) * 0x1p-24f; }
    int Range(int from, int to) override {
        return from >= to ? from : from + int((Next() >> 32) * uint64_t(int64_t(to) - from) >> 32);
    }
    float Range(float from, float to) override { return from + (to - from) * Value(); }

private:
    uint64_t Next() {
        _random += 0x9E3779B97F4A7C15;
        uint64_t bits = (_random ^ _random >> 30) * 0xBF58476D1CE4E5B9;
        bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
        return bits ^ bits >> 31;
    }
    uint64_t _random;
};

}  // namespace flumeway
