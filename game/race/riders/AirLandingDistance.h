// Where a distance ahead of a flying racer lies on a row of tubes.
#pragma once

#include <span>

namespace flumeway {

struct AirLandingDistance {
    static bool IsNearestAnchor(float nearestDistance, float minRaceDistance) {
        return nearestDistance >= minRaceDistance;
    }
    static float Get(float nearestDistance, float minRaceDistance, float distanceAhead);
    // Tubes with a negative length are passed over. Beyond the last one its end is found, and `isPastEnd` tells.
    static bool TryLocate(std::span<const float> tubeLengths, int startIndex, float distance, int& index, float& along,
                          bool& isPastEnd);
};

}  // namespace flumeway
