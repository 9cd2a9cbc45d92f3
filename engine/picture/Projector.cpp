#include "engine/picture/Projector.h"

#include "engine/core/Static.h"
#include "engine/picture/Camera.h"
#include "engine/picture/DrawList.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Pipeline.h"

#include <algorithm>

namespace engine {

FIELDS(Projector, material, ignoreLayers, nearPlane, farPlane, orthographicSize, aspectRatio)
FIELDS(SurfaceDecal, size, radius, lift, color)

namespace {
Static<std::vector<Projector*>> activeProjectors;
}

void Projector::OnEnable() { activeProjectors->push_back(this); }
void Projector::OnDisable() { std::erase(*activeProjectors, this); }

Bounds Projector::WorldBounds() const {
    const float height = orthographicSize, width = orthographicSize * aspectRatio;
    const Matrix4 place = Matrix4::Transform(Owner().Position(), Owner().Rotation(), Vector3::One());
    return Bounds::FromMinMax({-width, -height, nearPlane}, {width, height, farPlane}).Transformed(place);
}

Material& Projector::Drawn() {
    if (!drawn || drawnFrom != material) {
        drawn.reset(&Copy(*material));
        drawnFrom = material;
    }
    return *drawn;
}

// In each picture, everything solid in the box is drawn once more with the projected picture. Figures are left out: they
// cover what they stand on, and have the most triangles.
void Projector::DrawAll(Camera& camera) {
    static const NameId toCookie("_WorldToCookie");
    if (Pipeline::Rendering()) return;  // which has passes of its own
    for (Projector* const projector : *activeProjectors) {
        if (!projector->material) continue;
        Material& material = projector->Drawn();
        const SceneObject& owner = projector->Owner();
        const float height = Max(projector->orthographicSize, 1e-4f),
                    width = height * Max(projector->aspectRatio, 1e-4f);
        // To 0..1 across the picture and along the way.
        const Matrix4 toBox = Matrix4::Orthographic(-width, width, -height, height, projector->nearPlane,
                                                    Max(projector->farPlane, projector->nearPlane + 1e-4f));
        const Matrix4 toUnit = Matrix4::Transform({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f});
        material.SetMatrix(
            toCookie,
            toUnit * toBox * Matrix4::Transform(owner.Position(), owner.Rotation(), Vector3::One()).AffineInverse());
        const Bounds box = projector->WorldBounds();
        for (Renderer* const renderer : Renderer::Active()) {
            const Ref<Mesh> mesh = renderer->DrawnMesh();
            const int layer = renderer->Owner().Layer();
            if (!mesh || mesh->GetSkin() || !renderer->IsVisible() || projector->ignoreLayers.Has(layer) ||
                !camera.cullingMask.Has(layer) || !renderer->WorldBounds().Intersects(box))
                continue;
            for (int i = 0; i < mesh->SubmeshCount(); ++i) Graphics::DrawRenderer(*renderer, i, material);
        }
    }
}

Bounds SurfaceDecal::WorldBounds() const {
    const Vector3 half(size.x * 0.5f, (size.x + size.y) * 0.25f, size.y * 0.5f);
    return Bounds{{}, half}.Transformed(Owner().World());
}

void SurfaceDecal::Draw(DrawList& list, const Camera& camera) {
    constexpr float Nearby = 25;  // metres; further off, half the steps bend it by less than a pixel
    const bool isNearby = Distance(camera.Owner().Position(), Owner().Position()) < Nearby;
    const int steps = isNearby ? MostSteps : MostSteps / 2;
    // How far along and above the tangent a way over the surface leads.
    struct Bend {
        float way[MostSteps + 1], rise[MostSteps + 1];
        Bend(float length, float radius, int steps) {
            for (int i = 0; i <= steps; ++i) {
                way[i] = (float(i) / float(steps) - 0.5f) * length;
                rise[i] = 0;
                if (radius == 0) continue;
                const float angle = way[i] / radius;
                way[i] = radius * Sin(angle);
                rise[i] = radius * (1 - Cos(angle));
            }
        }
    };
    const bool isBent = rises.empty();
    const int columns = isBent && radius.x == 0 ? 1 : steps, rows = isBent && radius.y == 0 ? 1 : steps;
    const Bend across(size.x, isBent ? radius.x : 0, columns), along(size.y, isBent ? radius.y : 0, rows);
    DrawList::Flat flat;
    flat.material = GetMaterial().Get();
    flat.renderer = &properties;
    flat.order = sortingOrder;
    flat.center = Owner().Position();
    const Matrix4& place = Owner().World();  // corners in the world, so that many decals are one draw
    const DrawList::Room room = list.AddFlat(flat, (columns + 1) * (rows + 1), columns * rows * 6);
    size_t vertex = 0, index = 0;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            const float u = float(column) / float(columns), v = float(row) / float(rows);
            const int corner = (row * (MostSteps + 1) + column) * (MostSteps / steps);
            const float rise = lift + (isBent ? across.rise[column] + along.rise[row] : rises[size_t(corner)]);
            room.vertices[vertex++] = {
                place.Point({across.way[column], rise, along.way[row]}), {u * 2 - 1, v * 2 - 1}, color, {}};
            if (row == 0 || column == 0) continue;
            const uint32_t last = room.first + uint32_t(vertex) - 1, below = last - uint32_t(columns) - 1;
            for (const uint32_t one : {below - 1, last - 1, below, below, last - 1, last}) room.indices[index++] = one;
        }
}

}  // namespace engine
