/*
 * Rebuilds what can be derived from the stored batches: a matrix, a bounding sphere and a cell
 * number for each place, and simple meshes of distant buildings and their shadows. Unfold clears
 * the earlier results, then goes through the batches; addBuilding puts each building with the
 * CellLod policy into the far cell that holds its centre. Far boxes are kept by cell and detail
 * level, shadows by level alone for the whole city. It has to run again after the batches change.
 */
#include "game/meta/cups/skyline/city/SkylineCityData.h"

#include "engine/core/Log.h"
#include "game/meta/cups/skyline/city/SkylineCityLighting.h"
#include "game/meta/cups/skyline/city/SkylineCullingPlanner.h"

namespace flumeway {

using namespace engine;

FIELDS(SkylineInstanceBatch, _kitId, _mesh, _materials, _policy, _lodMeshes, _places, _scales, _details)
FIELDS(SkylineCityData, _batches, _boxMaterial, _shadowMaterial, _placeholders, _tunnelStart, _tunnelEnd, _finishRoofs)

namespace {

constexpr int DetailLevels = SkylineLodRules::HighTierDetail + 1;

void AddQuad(MeshData& data, std::array<Vector3, 4> corners) {
    // Read before the corners go in, so that the indices point at these four. Normals, uvs and
    // colours are left to the caller.
    const int first = int(data.vertices.size());
    data.vertices.insert(data.vertices.end(), corners.begin(), corners.end());
    for (const int corner : {0, 1, 2, 0, 2, 3}) data.indices.push_back(first + corner);
}

// Clockwise, seen from above.
std::array<Vector3, 4> FootOf(const Bounds& box) {
    const Vector3 low = box.Min(), high = box.Max();
    return {low, Vector3{low.x, low.y, high.z}, Vector3{high.x, low.y, high.z}, Vector3{high.x, low.y, low.z}};
}

// Every corner knows its building, so that the shader can fold the box away while the building itself is drawn:
// uv is where it stands, red and green are its height in 64ths of a metre.
void AddFarBox(MeshData& data, const Bounds& box) {
    const std::array<Vector3, 4> foot = FootOf(box);
    const Vector3 up = Vector3::Up() * box.Size().y;
    for (size_t i = 0; i < 4; ++i) {
        const Vector3 a = foot[i], b = foot[(i + 1) % 4];
        AddQuad(data, {a, b, b + up, a + up});
        // Resizing fills only the four new vertices with this wall's normal, so it must follow
        // each quad at once. Walls share no vertices, which keeps the edges sharp.
        data.normals.resize(data.vertices.size(), Cross(b - a, up).Normalized());
    }
    AddQuad(data, {foot[0] + up, foot[1] + up, foot[2] + up, foot[3] + up});
    // A height of 100.5 m gives 6432, which is red 25 and green 32. Two bytes reach to just under
    // 1024 m.
    const int height = RoundToInt(up.y * 64);
    data.normals.resize(data.vertices.size(), Vector3::Up());
    data.uvs.resize(data.vertices.size(), box.center.XZ());
    data.colors.resize(data.vertices.size(), Color32(height >> 8, height & 255, 0));
}

// Shorter than in life, or no street would see the sun.
void AddShadow(MeshData& data, const Bounds& box) {
    constexpr float Share = 0.4f, Longest = 70;
    // A building of 100 m throws 40 m of shadow; from 175 m up it stays at 70.
    const Vector3 away = ProjectOnPlane(-SkylineCityLight().SunDirection, Vector3::Up()).Normalized() *
                         Min(box.Size().y * Share, Longest);
    const std::array<Vector3, 4> foot = FootOf(box);
    for (size_t i = 0; i < 4; ++i) {
        const Vector3 a = foot[i], b = foot[(i + 1) % 4];
        // Only the sides facing the way the shadow falls are swept out, one or two of the four.
        // The same test makes the quads turn clockwise from above, like the foot.
        if (Cross(away, b - a).y > 0) AddQuad(data, {a, a + away, b + away, b});
    }
}

}  // namespace

Mesh& SkylineCityData::NewMesh(const char* name) { return *madeMeshes.emplace_back(&Mesh::Create(name)); }

void SkylineCityData::Unfold() {
    _farCells.clear();
    _shadowMeshes.clear();
    madeMeshes.clear();
    for (int level = 0; level < DetailLevels; ++level) _shadowMeshes.push_back(&NewMesh("city shadows"));
    // Holds places in _farCells rather than pointers, as that vector may move its cells when it
    // grows.
    std::map<std::pair<int, int>, int> cells;
    const auto addBuilding = [&](const Bounds& box, int detail) {
        const Vector2 at = box.center.XZ() / SkylineLodRules::FarCellSize;
        const auto [found, isNew] = cells.try_emplace({FloorToInt(at.x), FloorToInt(at.y)}, int(_farCells.size()));
        SkylineFarCell& cell = isNew ? _farCells.emplace_back(SkylineFarCell{box}) : _farCells[size_t(found->second)];
        while (cell._boxMeshes.size() < DetailLevels) cell._boxMeshes.push_back(&NewMesh("far city"));
        // A building belongs whole to the cell of its centre, so the bounds can reach over the
        // cell's edge.
        cell._bounds.Encapsulate(box);
        // A building of detail 1 goes into level 1 and all above it, not into level 0. One above
        // the highest level still gets a cell, but no box or shadow.
        for (size_t level = size_t(Max(detail, 0)); level < DetailLevels; ++level) {
            AddFarBox(cell._boxMeshes[level]->Edit(), box);
            AddShadow(_shadowMeshes[level]->Edit(), box);
        }
        return found->second;
    };
    for (SkylineInstanceBatch& batch : _batches) {
        batch._matrices.clear();
        batch._spheres.clear();
        batch._cells.clear();
        // The three lists are read by one index. The derived lists are cleared before this test,
        // so a batch that fails it is left empty rather than with old data.
        if (batch._scales.size() != batch._places.size() || batch._details.size() != batch._places.size()) {
            Log::Error("City {0}: places, scales and details of {1} differ in number", Name(), batch._kitId);
            continue;
        }
        for (size_t i = 0; batch._mesh && i < batch._places.size(); ++i) {
            const Vector2 scale = batch._scales[i];
            // The place's w is its yaw. The first scale serves both x and z, the second the
            // height.
            const Matrix4& matrix = batch._matrices.emplace_back(Matrix4::Transform(
                batch._places[i].XYZ(), Quaternion::Euler(0, batch._places[i].w, 0), {scale.x, scale.y, scale.x}));
            const Bounds box = batch._mesh->LocalBounds().Transformed(matrix);
            batch._spheres.emplace_back(box.center, box.extents.Length());
            // Each place adds one entry to all three lists, NoCell included, so that they share
            // the index of _places.
            batch._cells.push_back(batch._policy == SkylineLodPolicy::CellLod ? addBuilding(box, batch._details[i])
                                                                              : SkylineCullingPlanner::NoCell);
        }
    }
}

}  // namespace flumeway
