/*
 * Draws one city a frame in a fixed order: shader openings, far boxes and shadow, then the batches
 * one by one. For a batch the planner fills its list in _visible, the list is sorted from near to
 * far, and the matrices go through _scratch in portions. DrawScratch is the one place that issues
 * instanced draws, and it leaves _scratch empty for the next user. Initialise must have sized the
 * lists for the present city before Render can use them.
 */
#include "game/meta/cups/skyline/city/SkylineCityRenderer.h"

#include "engine/core/Profiler.h"
#include "engine/picture/Camera.h"
#include "game/meta/cups/skyline/city/SkylineCullingPlanner.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(SkylineCityRenderer, _city, _detail)

namespace {
ProfilerMarker RenderMarker("Skyline.Render");  // outlives restarts
}

// The planes come in opposite pairs: right and left, up and down, forward and back. Each is moved
// outwards by AllSpaceDistance, so that points between them lie on the inner side of all six.
std::array<Plane, SkylineCityRenderer::FrustumPlaneCount> SkylineCityRenderer::AllSpace() {
    const Vector3 axes[] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};
    std::array<Plane, FrustumPlaneCount> planes;
    for (size_t i = 0; i < planes.size(); ++i) {
        planes[i].normal = i % 2 == 0 ? axes[i / 2] : -axes[i / 2];
        planes[i].distance = AllSpaceDistance;
    }
    return planes;
}

void SkylineCityRenderer::SetCity(Ref<SkylineCityData> city) {
    // Setting the same city again returns early and so keeps the buffers.
    if (!city || city == _city) return;
    _city = city;
    Initialise();
}

void SkylineCityRenderer::SetDetail(int detail) { _detail = Clamp(detail, 0, SkylineLodRules::HighTierDetail); }

void SkylineCityRenderer::Initialise() {
    if (!_city) return;
    _visible.clear();
    int largest = 1;
    for (const SkylineInstanceBatch& batch : _city->_batches) {
        // As long as the batch, since the planner writes by index into a span and cannot make it
        // grow.
        _visible.emplace_back(size_t(batch.Count()));
        largest = Max(largest, batch.Count());
    }
    // A draw never holds more than MaxInstancesPerDraw, so a largest batch of 400 reserves 400 and
    // one of 5000 reserves 1023.
    _scratch.reserve(size_t(Min(largest, MaxInstancesPerDraw)));
    static const NameId FarDistanceId("_FarDistance");
    _farProperties.SetFloat(FarDistanceId, SkylineLodRules::FarDistance);
}

DrawSettings SkylineCityRenderer::Parameters(Camera& camera) const {
    return {.camera = &camera, .layer = CityLayer, .bounds = &_worldBounds};
}

void SkylineCityRenderer::OnLateFrame() {
    if (const Ref<Camera> camera = Camera::Main()) Render(*camera);
}

void SkylineCityRenderer::Render(Camera& camera) {
    const ProfilerMarker::Scope scope(RenderMarker);
    drawCount = 0;
    // The batches index _visible below, so a count that differs from the city's means there are no
    // lists to draw with.
    if (!_city || _visible.size() != _city->_batches.size()) return;
    const Vector3 eye = camera.Owner().Position();
    const DrawSettings settings = Parameters(camera);
    SendOpenings(eye);
    // Must be set before the far cells are drawn, as they are tested against it.
    _frustum = camera.FrustumPlanes();
    DrawFarCellsAndShadow(settings);
    for (size_t i = 0; i < _visible.size(); ++i) {
        const SkylineInstanceBatch& batch = _city->_batches[i];
        if (!batch._mesh) continue;
        const int count = SkylineCullingPlanner::SelectInstances(batch, _detail, _frustum, eye, _visible[i]);
        const std::span<int> visible(_visible[i].data(), size_t(count));
        const auto distance = [&](int one) { return (batch._spheres[size_t(one)].XYZ() - eye).LengthSquared(); };
        // The squared distance gives the same order and saves the root. Only the filled front of
        // the list is sorted; what lies behind it is left from earlier frames.
        std::ranges::sort(visible, {}, distance);  // near ones hide the others
        if (batch._lodMeshes.empty()) DrawBatch(batch, visible, settings);
        else DrawLevels(batch, visible, eye, settings);
    }
}

void SkylineCityRenderer::SendOpenings(Vector3 eye) const {
    static const NameId TunnelStartId("_SkylineTunnelStart"), TunnelEndId("_SkylineTunnelEnd");
    static const NameId SeeFromId("_SkylineSeeFrom"), SeeToId("_SkylineSeeTo");
    constexpr float SoftEdge = 1.2f;  // metres, as in the shader
    const Vector3 start = _city->_tunnelStart.XYZ(), end = _city->_tunnelEnd.XYZ();
    const float tunnelRadius = _city->_tunnelStart.w;
    // No point of the tunnel is further from the eye than this. With the ends 100 and 400 metres
    // away and a radius of 10 it is 410; without a tunnel it is 0.
    const float tunnelTo = tunnelRadius > 0 ? Max(Distance(eye, start), Distance(eye, end)) + tunnelRadius : 0;
    PropertyBlock& values = ShaderValues::Global();
    values.SetVector(TunnelStartId, _city->_tunnelStart);
    values.SetVector(TunnelEndId, Vector4(end, tunnelTo));
    values.SetVector(SeeFromId, Vector4(eye, SeeThroughRadius));
    Vector4 seeTo;
    if (_seeThroughTarget) {
        const Vector3 rider = _seeThroughTarget->Position() + Vector3::Up() * SeeThroughTargetLift;
        // For a rider 8 metres from the eye w is 8 + 3 + 1.2 = 12.2. Without a target the whole
        // vector stays at its default.
        seeTo = Vector4(rider, Distance(eye, rider) + SeeThroughRadius + SoftEdge);
    }
    values.SetVector(SeeToId, seeTo);
}

void SkylineCityRenderer::DrawFarCellsAndShadow(const DrawSettings& settings) {
    const auto draw = [this](const std::vector<Ref<Mesh>>& byDetail, const Ref<Material>& material,
                             const DrawSettings& with) {
        // A detail level without a mesh draws nothing and is not counted.
        if (!material || size_t(_detail) >= byDetail.size() || !byDetail[size_t(_detail)]) return;
        Graphics::DrawMesh(*byDetail[size_t(_detail)], 0, *material, {}, with);
        ++drawCount;
    };
    DrawSettings far = settings;
    // Only the boxes get the far distance; the shadow is drawn with the plain settings.
    far.properties = &_farProperties;
    for (const SkylineFarCell& cell : _city->_farCells)
        if (IsInFrustum(_frustum, cell._bounds)) draw(cell._boxMeshes, _city->_boxMaterial, far);
    draw(_city->_shadowMeshes, _city->_shadowMaterial, settings);
}

void SkylineCityRenderer::DrawBatch(const SkylineInstanceBatch& batch, std::span<const int> visible,
                                    const DrawSettings& settings) {
    for (const int i : visible) {
        _scratch.push_back(batch._matrices[size_t(i)]);
        // 2500 visible instances make draws of 1023, 1023 and 454, the last of them after the
        // loop. If nothing is left over, that last call draws nothing.
        if (_scratch.size() == MaxInstancesPerDraw) DrawScratch(batch._mesh, batch._materials, settings);
    }
    DrawScratch(batch._mesh, batch._materials, settings);
}

void SkylineCityRenderer::DrawLevels(const SkylineInstanceBatch& batch, std::span<const int> visible, Vector3 eye,
                                     const DrawSettings& settings) {
    if (batch._materials.empty()) return;
    // The coarser meshes are drawn with the first material alone, which limits DrawScratch to
    // their first submesh.
    const std::span<const Ref<Material>> material(batch._materials.data(), 1);
    const int levels = int(batch._lodMeshes.size());
    for (int level = 0; level < levels; ++level) {
        const Ref<Mesh>& mesh = batch._lodMeshes[size_t(level)];
        // The visible list is walked once for each level, so that instances sharing a mesh are
        // drawn together and stay sorted from near to far.
        for (const int i : visible) {
            if (SkylineCullingPlanner::BuildingLodOf(Distance(eye, batch._spheres[size_t(i)].XYZ()), levels) != level)
                continue;
            _scratch.push_back(batch._matrices[size_t(i)]);
            if (_scratch.size() == MaxInstancesPerDraw) DrawScratch(mesh, material, settings);
        }
        DrawScratch(mesh, material, settings);
    }
}

void SkylineCityRenderer::DrawScratch(const Ref<Mesh>& mesh, std::span<const Ref<Material>> materials,
                                      const DrawSettings& settings) {
    // Three materials on a mesh of two submeshes give two draws. Without a mesh there are none,
    // yet the matrices are still cleared below, or they would turn up in the next batch.
    const int parts = mesh && !_scratch.empty() ? Min(int(materials.size()), mesh->SubmeshCount()) : 0;
    for (int part = 0; part < parts; ++part) {
        if (!materials[size_t(part)]) continue;
        Graphics::DrawMeshInstanced(*mesh, part, *materials[size_t(part)], _scratch, settings);
        ++drawCount;
    }
    _scratch.clear();
}

}  // namespace flumeway
