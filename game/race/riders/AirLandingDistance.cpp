#include "game/race/riders/AirLandingDistance.h"

#include "engine/core/Maths.h"

namespace flumeway {

float AirLandingDistance::Get(float nearestDistance, float minRaceDistance, float distanceAhead) {
    return engine::Max(nearestDistance, minRaceDistance) + engine::Max(0.0f, distanceAhead);
}

bool AirLandingDistance::TryLocate(std::span<const float> tubeLengths, int startIndex, float distance, int& index,
                                   float& along, bool& isPastEnd) {
    index = -1;
    along = 0;
    isPastEnd = false;
    float left = engine::Max(0.0f, distance);
    for (int i = engine::Max(0, startIndex); i < int(tubeLengths.size()); ++i) {
        const float length = tubeLengths[size_t(i)];
        if (length < 0) continue;
        index = i;
        along = engine::Min(left, length);
        if (left <= length) return true;
        left -= length;
    }
    isPastEnd = index >= 0;
    return isPastEnd;
}

}  // namespace flumeway
