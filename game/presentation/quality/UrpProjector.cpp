/*
 * Draws what stands in a projector's box once more, with a decal material. Attach gives a
 * projector one companion with its own copy of that material; RefreshCandidates gathers the
 * renderers worth testing, and OnLateFrame sets the matrices and narrows the list to those in the
 * box. The feature's pass then walks the shared ActiveProjectors, which OnEnable and OnDisable
 * maintain, and draws what was found. The shadow manager at the end stands apart and just moves
 * its root.
 */
#include "game/presentation/quality/UrpProjector.h"

#include "engine/core/Profiler.h"
#include "engine/core/Static.h"
#include "engine/data/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "game/race/flow/EventBus.h"

#include <algorithm>
#include <limits>

namespace flumeway {

using namespace engine;

FIELDS(UrpProjector)
FIELDS(UrpProjectorFeature)
FIELDS(PlayerBlobShadowProjectorManager, playerBlobShadowProjectorRootTransform, playerPositionTransform, mustAlign)

namespace {
Static<std::vector<Ref<UrpProjector>>> ActiveProjectors;
const NameId WorldToCookieId("_FLW_WorldToCookie"), WorldToFalloffId("_FLW_WorldToFalloff");
}  // namespace

Matrix4 ProjectorMath::WorldToProjector(Vector3 position, Quaternion rotation) {
    // Scale is one, so the inverse keeps world lengths: the result is measured from the projector,
    // along its own axes.
    return Matrix4::Transform(position, rotation, Vector3::One()).AffineInverse();
}

Matrix4 ProjectorMath::WorldToCookie(Vector3 position, Quaternion rotation, float orthographicSize, float aspectRatio) {
    // Half the picture's height is orthographicSize, half its width is that times aspectRatio.
    // With size 2 and aspect 1, a local x of 2 gives 2 * 0.25 + 0.5 = 1, and -2 gives 0.
    const Vector3 scale(Half / (orthographicSize * aspectRatio), Half / orthographicSize, 1);
    return Matrix4::Transform({Half, Half, 0}, {}, scale) * WorldToProjector(position, rotation);
}

Matrix4 ProjectorMath::WorldToFalloff(Vector3 position, Quaternion rotation, float nearClip, float farClip) {
    // Keeps the divisor above zero when the two planes coincide or are swapped.
    const float depth = Max(std::numeric_limits<float>::min(), farClip - nearClip);
    Matrix4 falloff;
    std::ranges::fill(falloff.m, 0.0f);
    // The elements run column by column, so these three make x = (z - nearClip) / depth and leave
    // y and z at 0. With planes at 1 and 5, z = 3 gives 0.75 - 0.25 = 0.5.
    falloff.m[8] = 1 / depth;
    falloff.m[12] = -nearClip / depth;
    falloff.m[15] = 1;
    return falloff * WorldToProjector(position, rotation);
}

Bounds ProjectorMath::WorldBounds(Vector3 position, Quaternion rotation, float orthographicSize, float aspectRatio,
                                  float nearClip, float farClip) {
    // A centre and half sizes, still in the projector's space: planes at 1 and 5 give a centre at
    // z = 3 and a half depth of 2.
    const Bounds box{{0, 0, (nearClip + farClip) * Half},
                     {orthographicSize * aspectRatio, orthographicSize, (farClip - nearClip) * Half}};
    return box.Transformed(Matrix4::Transform(position, rotation, Vector3::One()));
}

int ProjectorMath::SubMeshesToDraw(int materialCount, int meshSubMeshCount, bool isPartOfStaticBatch) {
    // Materials beyond the mesh's submeshes are left out, except in a static batch: 3 materials on
    // 1 submesh give 1, or 3 when batched.
    return isPartOfStaticBatch ? materialCount : Min(materialCount, meshSubMeshCount);
}

Ref<UrpProjector> UrpProjector::Attach(Ref<Projector> projector) {
    const Ref<engine::Material> decal =
        Assets::Exists(ShaderResourcePath) ? Assets::Get<engine::Material>(ShaderResourcePath) : nullptr;
    if (!projector || !decal) return nullptr;
    if (const Ref<UrpProjector> known = projector->GetComponent<UrpProjector>()) return known;
    UrpProjector& made = projector->Owner().AddComponent<UrpProjector>();
    made.Initialize(projector, *decal);
    return &made;
}

void UrpProjector::Initialize(Ref<Projector> projector, const engine::Material& decal) {
    _projector = projector;
    // A copy, because textures and matrices differ from one projector to the next; OnDestroy
    // destroys it.
    _material = &Copy(decal);
    if (projector->material)
        for (const char* const texture : {ShadowTexProperty, FalloffTexProperty})
            if (const Ref<Texture> own = projector->material->GetTexture(texture)) _material->SetTexture(texture, own);
    EventBus::OnRaceStart.Add(this, &UrpProjector::RefreshCandidates);
    // If OnEnable ran before _projector was set, it skipped this step. A companion that is still
    // inactive gets its list from OnEnable later.
    if (IsActiveAndEnabled()) RefreshCandidates();
}

const std::vector<Ref<UrpProjector>>& UrpProjector::Active() { return *ActiveProjectors; }

void UrpProjector::OnEnable() {
    ActiveProjectors->push_back(this);
    if (_projector && _candidates.empty()) RefreshCandidates();
}
void UrpProjector::OnDisable() {
    std::erase(*ActiveProjectors, Ref(this));
    _inside.clear();
    _insideSubMeshCounts.clear();
}
void UrpProjector::OnDestroy() { Destroy(_material); }

void UrpProjector::RefreshCandidates() {
    _candidates.clear();
    _candidateSubMeshCounts.clear();
    for (Renderer* const renderer : Renderer::Active()) {
        const Ref<Mesh> mesh = renderer->DrawnMesh();
        if (!mesh || _projector->ignoreLayers.Has(renderer->Owner().Layer())) continue;
        _candidates.emplace_back(renderer);
        _candidateSubMeshCounts.push_back(ProjectorMath::SubMeshesToDraw(
            int(renderer->materials.size()), mesh->SubmeshCount(), renderer->IsInStaticBatch()));
    }
}

void UrpProjector::OnLateFrame() {
    static ProfilerMarker CollectMarker("LandingIndicator.Build");
    const ProfilerMarker::Scope scope(CollectMarker);
    // Cleared before the projector is tested, so that a disabled one leaves nothing for the pass
    // to draw.
    _inside.clear();
    _insideSubMeshCounts.clear();
    if (!_projector || !_projector->IsEnabled()) return;
    const Projector& from = *_projector;
    const Vector3 position = Owner().Position();
    const Quaternion rotation = Owner().Rotation();
    _material->SetMatrix(WorldToCookieId,
                         ProjectorMath::WorldToCookie(position, rotation, from.orthographicSize, from.aspectRatio));
    _material->SetMatrix(WorldToFalloffId,
                         ProjectorMath::WorldToFalloff(position, rotation, from.nearPlane, from.farPlane));
    const Bounds box = ProjectorMath::WorldBounds(position, rotation, from.orthographicSize, from.aspectRatio,
                                                  from.nearPlane, from.farPlane);
    for (size_t i = 0; i < _candidates.size(); ++i) {
        const Ref<Renderer>& one = _candidates[i];
        if (!one || !one->IsActiveAndEnabled() || !one->WorldBounds().Intersects(box) || !one->IsVisible()) continue;
        _inside.push_back(one);
        _insideSubMeshCounts.push_back(_candidateSubMeshCounts[i]);
    }
}

void UrpProjectorPass::Draw() const {
    for (const Ref<UrpProjector>& projector : UrpProjector::Active()) {
        const std::vector<Ref<Renderer>>& inside = projector->RenderersInside();
        for (size_t i = 0; i < inside.size(); ++i) {
            // The renderer may have gone since it was gathered, and the mask is that of the camera
            // now being drawn.
            if (!inside[i] || !_cullingMask.Has(inside[i]->Owner().Layer())) continue;
            for (int submesh = 0; submesh < projector->SubMeshCountsInside()[i]; ++submesh)
                Graphics::DrawRenderer(*inside[i], submesh, *projector->Material());
        }
    }
}

void UrpProjectorFeature::DrawBeforeBlended(Camera& camera) {
    if (UrpProjector::Active().empty() || camera.kind != CameraKind::Base) return;
    // Setup comes first, as Draw reads the mask that it stores.
    _pass.Setup(camera.cullingMask);
    _pass.Draw();
}

void PlayerBlobShadowProjectorManager::OnStart() {
    if (playerBlobShadowProjectorRootTransform) playerBlobShadowProjectorRootTransform->SetActive(false);
}
void PlayerBlobShadowProjectorManager::OnLateFrame() {
    // Position alone is copied, so the root keeps its own rotation. Nothing here shows it again
    // once OnStart has hidden it.
    if (mustAlign && playerBlobShadowProjectorRootTransform && playerPositionTransform)
        playerBlobShadowProjectorRootTransform->SetPosition(playerPositionTransform->Position());
}

}  // namespace flumeway
