// Which instances of a city a camera draws, and how finely.
#pragma once

#include "game/meta/cups/skyline/city/SkylineCityData.h"

#include <span>

namespace flumeway {

struct SkylineCullingPlanner {
    static constexpr int NoCell = -1;

    static bool InFrustum(std::span<const engine::Plane> planes, engine::Vector3 centre, float radius);
    // Writes their indices, in order, and gives how many they are. `visible` is as long as the batch.
    static int SelectInstances(const SkylineInstanceBatch& batch, int detail, std::span<const engine::Plane> planes,
                               engine::Vector3 camera, std::span<int> visible);
    static int BuildingLodOf(float distance, int lodCount);
};

}  // namespace flumeway
