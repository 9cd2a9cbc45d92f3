// What the air does to a flight's speed for a while: factors that multiply. There are never more than four.
#pragma once

#include <array>

namespace flumeway {

class SkyAirSpeedModifiers {
public:
    void Add(float multiplier, float expiry) {  // the oldest of too many is dropped
        if (count == MAX_MODIFIERS) {
            for (int i = 1; i < count; ++i) modifiers[size_t(i - 1)] = modifiers[size_t(i)];
            --count;
        }
        modifiers[size_t(count++)] = {multiplier, expiry};
    }
    float GetMultiplier(float now) const {
        float product = 1;
        for (int i = 0; i < count; ++i)
            if (modifiers[size_t(i)].expiry > now) product *= modifiers[size_t(i)].multiplier;
        return product;
    }
    void Clear() { count = 0; }

private:
    static constexpr int MAX_MODIFIERS = 4;
    struct Modifier {
        float multiplier = 1, expiry = 0;
    };
    std::array<Modifier, MAX_MODIFIERS> modifiers;
    int count = 0;
};

}  // namespace flumeway
