// Picks a power-up by a drawn place in a list, but never the same place twice in a row.
#pragma once

#include "game/features/powerups/PowerUpType.h"

#include <vector>

namespace flumeway {

class PowerUpDraw {
public:
    PowerUpType Pick(const std::vector<PowerUpType>& types, int drawn) {
        previous = drawn == previous ? (drawn + 1) % int(types.size()) : drawn;
        return types[size_t(previous)];
    }
    void Reset() { previous = 0; }

private:
    int previous = 0;
};

}  // namespace flumeway
