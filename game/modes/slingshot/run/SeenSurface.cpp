#include "game/modes/slingshot/run/SeenSurface.h"

namespace flumeway {

using namespace engine;

SeenSurface::SeenSurface(const MeshRenderer& renderer)
    : space(renderer.Owner()), mesh(renderer.mesh->Data().vertices, renderer.mesh->Data().indices) {}

bool SeenSurface::Hides(Vector3 from, Vector3 to) const {
    const Vector3 start = space.ToLocal(from);
    const TriangleRay ray(start, space.ToLocal(to) - start);
    Float4 share;
    return std::ranges::any_of(mesh.Groups(), [&](const Triangles4& four) { return ray.Meets(four, 1, share) != 0; });
}

std::optional<float> SeenSurface::HeightNear(Vector3 place, float reach) const {
    const Vector3 start = space.ToLocal(place + Vector3::Up() * reach);
    const Vector3 way = space.ToLocal(place + Vector3::Down() * reach) - start;
    const TriangleRay ray(start, way);
    std::optional<float> nearest;  // over the place
    for (const Triangles4& four : mesh.Groups()) {
        Float4 share;
        const int hits = ray.Meets(four, 1, share);
        for (int lane = 0; lane < 4; ++lane) {
            const float over = reach * (1 - 2 * share[lane]);
            if ((hits >> lane & 1) && Dot(four.Normal(lane), way) < 0 && (!nearest || Abs(over) < Abs(*nearest)))
                nearest = over;
        }
    }
    return nearest ? std::optional(place.y + *nearest) : std::nullopt;
}

}  // namespace flumeway
