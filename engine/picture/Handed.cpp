/*
 * Gathers a frame's draws in flat arrays and replays them into a DrawList once for each camera
 * that asks. An entry holds ranges into the shared arrays and a number from Keep, so nothing may
 * be cleared before the last AddTo.
 */
#include "engine/picture/Handed.h"

#include <algorithm>

namespace engine {

void FillFlat(const DrawList::Room& room, std::span<const FlatVertex> vertices, std::span<const uint16_t> indices) {
    std::copy(vertices.begin(), vertices.end(), room.vertices.begin());
    // Indices count from the piece's own first vertex: with room.first 100, the local 0, 1, 2
    // become 100, 101, 102.
    for (size_t i = 0; i < indices.size(); ++i) room.indices[i] = room.first + indices[i];
}

int Handed::Keep(const PropertyBlock* block) {
    if (!block || block->IsEmpty()) return -1;
    // A deque doesn't move its elements when it grows at the end, so pointers from Kept stay good.
    // Clear resets just the count, and later frames overwrite the old blocks.
    if (propertiesUsed == int(properties.size())) properties.emplace_back();
    properties[size_t(propertiesUsed)] = *block;
    return propertiesUsed++;
}

void Handed::Clear() {
    meshes.clear(), places.clear(), flats.clear(), vertices.clear(), indices.clear();
    propertiesUsed = 0;
}

static bool IsSeenBy(const Camera& camera, const Ref<Camera>& wanted, bool hasWanted, int layer) {
    // With hasWanted set, a reference that gives null matches no camera, instead of falling back
    // to the layer mask.
    return hasWanted ? wanted.Get() == &camera : camera.cullingMask.Has(layer);
}

void Handed::AddTo(DrawList& list, const Camera& camera) const {
    const auto planes = camera.FrustumPlanes();
    for (const Meshes& one : meshes) {
        if (!one.mesh || !one.material || !IsSeenBy(camera, one.camera, one.hasCamera, one.layer)) continue;
        if (one.hasBounds && !IsInFrustum(planes, one.bounds)) continue;
        list.Add({.mesh = one.mesh.Get(),
                  .submesh = one.submesh,
                  .material = one.material.Get(),
                  .renderer = Kept(one.properties)},
                 std::span(places).subspan(one.firstPlace, one.placeCount));
    }
    for (const Flats& one : flats) {
        if (!IsSeenBy(camera, one.camera, one.hasCamera, one.layer)) continue;
        DrawList::Flat flat;
        flat.shader = one.shader;
        flat.texture = one.texture.Get();
        flat.renderer = Kept(one.properties);
        flat.order = one.order;
        flat.center = one.place.Position();
        flat.clip = one.isClipped ? &one.clip : nullptr;
        FillFlat(list.AddFlat(flat, int(one.vertexCount), int(one.indexCount), one.place),
                 std::span(vertices).subspan(one.firstVertex, one.vertexCount),
                 std::span(indices).subspan(one.firstIndex, one.indexCount));
    }
}

}  // namespace engine
