// The kinds of power-ups. Their names are part of stored keys and of the analytics.
#pragma once

#include "engine/data/Fields.h"

#include <algorithm>
#include <array>

namespace flumeway {

enum class PowerUpType {
    None = 0,  // as an argument: the manager chooses
    Freeze = 1,
    RubberDuck = 2,
    Shock = 3,
    Giant = 4,
    Ghost = 5,
    Magnet = 6,
    Wave = 7,
    Shark = 8,
    LockedPlaceholder = 9,  // only a slot of the upgrade page
};
ENUM_NAMES(PowerUpType, None, Freeze, RubberDuck, Shock, Giant, Ghost, Magnet, Wave, Shark, LockedPlaceholder)

inline constexpr std::array RealPowerUpTypes{PowerUpType::Freeze, PowerUpType::RubberDuck, PowerUpType::Shock,
                                             PowerUpType::Giant,  PowerUpType::Ghost,      PowerUpType::Magnet,
                                             PowerUpType::Wave,   PowerUpType::Shark};
static_assert(size_t(RealPowerUpTypes.back()) == RealPowerUpTypes.size(), "they are numbered from 1, without a gap");

constexpr bool IsRealPowerUp(PowerUpType type) {
    return std::ranges::find(RealPowerUpTypes, type) != RealPowerUpTypes.end();
}

}  // namespace flumeway
