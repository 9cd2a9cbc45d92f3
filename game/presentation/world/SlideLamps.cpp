#include "game/presentation/world/SlideLamps.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Environment.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>
#include <cmath>

namespace flumeway {

using namespace engine;

FIELDS(SlideLamps, spacing, size, haloSize, sight, lamp, farLamp, lampMaterial, haloMaterial)

void SlideLamps::Line(const std::vector<Ref<TubeSceneController>>& tubes) {
    rows.clear();
    for (const Ref<TubeSceneController>& tube : tubes)
        if (tube && !tube->ShouldUseClosedTubeMesh()) LineTube(*tube);
    LinePool();
}

void SlideLamps::LinePool() {
    constexpr int Count = 14;
    constexpr float Radius = 14.9f, Height = 1.3f;  // of the rim's top
    const Ref<PoolController> pool = Scenes::FindComponent<PoolController>();
    std::vector<Place>& places = rows.emplace_back().places;
    for (int i = 0; i < Count && pool; ++i) {
        const float angle = (float(i) + 0.5f) * 2 * Pi / Count;
        places.push_back({pool->Owner().ToWorld({Radius * Sin(angle), Height, Radius * Cos(angle)}), Vector3::Up()});
    }
}

// The rims are where the slide's mesh says so, see engine/picture/SlideMesh.h.
void SlideLamps::LineTube(const TubeSceneController& tube) {
    const Ref<Renderer> slide = tube.GetMeshRenderer();
    const Ref<Mesh> mesh = slide ? slide->DrawnMesh() : nullptr;
    if (!mesh) return;
    const MeshData& data = mesh->Data();
    const Matrix4& place = slide->Owner().World();
    std::vector<Place>& places = rows.emplace_back(Row{slide, {}}).places;
    using Rim = std::vector<std::pair<float, Vector3>>;
    const auto rimAt = [&](float side) {
        Rim rim;
        for (size_t i = 0; i < data.uvs.size(); ++i)
            if (std::abs(data.uvs[i].x - side) < 1e-3f) rim.emplace_back(data.uvs[i].y, place.Point(data.vertices[i]));
        std::ranges::sort(rim, {}, &Rim::value_type::first);
        return rim;
    };
    const Rim left = rimAt(-1), right = rimAt(1);
    for (const Rim* side : {&left, &right}) {
        const Rim& rim = *side;
        float next = spacing * 0.5f;
        for (size_t i = 1; i < Min(left.size(), right.size()); ++i) {
            const Vector3 up = Cross(rim[i].second - rim[i - 1].second, right[i].second - left[i].second).Normalized();
            for (; next <= rim[i].first; next += spacing)
                places.push_back(
                    {Lerp(rim[i - 1].second, rim[i].second, InverseLerp(rim[i - 1].first, rim[i].first, next)), up});
        }
    }
}

void SlideLamps::OnLateFrame() {
    constexpr float Lit = 0.3f, Near = 35;          // metres to which lamps are round
    constexpr float WholeFrom = 6, GoneWithin = 3;  // metres; before the lens one would fill the picture
    const Ref<Camera> camera = Camera::Main();
    if (rows.empty() || Environment::Current().lamps < Lit || !camera || !lamp || !lampMaterial || !haloMaterial)
        return;
    if (!halo)
        halo = &Mesh::Create(
            "Halo", {.vertices = {{-1, -1, 0}, {1, -1, 0}, {-1, 1, 0}, {1, 1, 0}}, .indices = {0, 2, 1, 1, 2, 3}});
    lamps.clear();
    farLamps.clear();
    halos.clear();
    const Vector3 eye = camera->Owner().Position();
    const auto planes = camera->FrustumPlanes();
    for (const Row& row : rows) {
        if (row.slide && row.slide->forceOff) continue;
        for (const auto& [at, up] : row.places) {
            const Vector3 way = at - eye;
            if (way.LengthSquared() > sight * sight || !IsInFrustum(planes, {at, Vector3::One() * (haloSize + size)}))
                continue;
            const float part = InverseLerp(GoneWithin, WholeFrom, way.Length());
            if (part <= 0) continue;
            const Vector3 above = at + Vector3::Up() * size;
            (farLamp && way.LengthSquared() > Near * Near ? farLamps : lamps)
                .push_back(Matrix4::Transform(above, {}, Vector3::One() * size * part));
            // Its depth says how far the eye is above the slide, which hides its lamps from below.
            const float seen = InverseLerp(-0.1f, 0, -Dot(way.Normalized(), up));
            halos.push_back(Matrix4::Transform(above, {}, Vector3(1, 1, seen) * haloSize * part));
        }
    }
    Graphics::DrawMeshInstanced(*lamp, 0, *lampMaterial, lamps);
    if (farLamp) Graphics::DrawMeshInstanced(*farLamp, 0, *lampMaterial, farLamps);
    Graphics::DrawMeshInstanced(*halo, 0, *haloMaterial, halos);
}

}  // namespace flumeway
