/*
 * Picks a batch's instances by detail, frustum and distance, testing their bounding spheres only.
 */
#include "game/meta/cups/skyline/city/SkylineCullingPlanner.h"

namespace flumeway {

using namespace engine;

bool SkylineCullingPlanner::InFrustum(std::span<const Plane> planes, Vector3 centre, float radius) {
    for (const Plane& plane : planes)
        if (plane.DistanceTo(centre) < -radius) return false;
    return true;
}

int SkylineCullingPlanner::SelectInstances(const SkylineInstanceBatch& batch, int detail, std::span<const Plane> planes,
                                           Vector3 camera, std::span<int> visible) {
    size_t count = 0;
    for (size_t i = 0; i < batch._spheres.size(); ++i) {
        const Vector4 sphere = batch._spheres[i];
        if (detail < batch._details[i] || !InFrustum(planes, sphere.XYZ(), sphere.w)) continue;
        const float distance = Distance(camera, sphere.XYZ());
        // Buildings go by their centre, from exactly 1200 metres on. Props go by their near side:
        // one of radius 20 stays up to 1520.
        if (batch._policy == SkylineLodPolicy::CellLod && distance >= SkylineLodRules::FarDistance) continue;
        if (batch._policy == SkylineLodPolicy::CullFar && distance - sphere.w > SkylineLodRules::PropCullDistance)
            continue;
        visible[count++] = int(i);
    }
    return int(count);
}

int SkylineCullingPlanner::BuildingLodOf(float distance, int lodCount) {
    // 299 metres gives level 0, 300 gives 1 and 750 gives 2, which becomes 1 if there are only two
    // meshes.
    const int level =
        int(distance >= SkylineLodRules::BuildingLod1Distance) + int(distance >= SkylineLodRules::BuildingLod2Distance);
    return Min(level, lodCount - 1);
}

}  // namespace flumeway
