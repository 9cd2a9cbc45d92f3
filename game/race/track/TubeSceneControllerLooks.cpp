// How a tube looks: its materials, and what can be seen of it.
#include "game/race/track/TubeSceneController.h"

#include "engine/picture/Renderer.h"
#include "game/race/braids/BraidCatalog.h"
#include "game/race/flow/mechanics/ClosedTubeTransparency.h"
#include "game/race/flow/mechanics/ColorManager.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view WaterTag = "tubeWater";
const NameId VolumeShadingId = "_VolumeShading", PatternHeightId = "_PatternHeight", MainTexStId = "_MainTex_ST";
const NameId AlongId = "_Along";  // where on the track its spline begins, and how far each metre of it leads there

Vector4 TilingOf(const Renderer& renderer, int submesh) {
    const Ref<Material> material = renderer.GetMaterial(submesh);
    const Vector2 scale = material ? material->TextureScale() : Vector2::One();
    const Vector2 offset = material ? material->TextureOffset() : Vector2::Zero();
    return {scale.x, ColorManager::TubeTextureTilingY(), offset.x, offset.y};
}

}  // namespace

Ref<Renderer> TubeSceneController::GetMeshRenderer() const {
    switch (tubeType) {
        case TubeType::Normal: return meshRenderer;
        case TubeType::Closed: return closedTubeMeshRenderer;
        case TubeType::Downward: return downwardTubeMeshRenderer;
        case TubeType::Cut: return cutTubeMeshRenderer;
    }
    return nullptr;
}

const std::vector<Ref<Renderer>>& TubeSceneController::ExtraNormalRenderers() {
    if (!_extraNormalRenderers) {
        _extraNormalRenderers.emplace();
        for (const Ref<Renderer>& renderer : Owner().FindAllBelow<Renderer>(true))
            if (renderer != meshRenderer && (renderer->Owner().HasTag("tube") || renderer->Owner().HasTag("tubeOuter")))
                _extraNormalRenderers->push_back(renderer);
    }
    return *_extraNormalRenderers;
}

void TubeSceneController::SetMaterial(Ref<Material> material, bool updateScale) {
    const Ref<Renderer> renderer = GetMeshRenderer();
    if (!renderer) return;
    renderer->SetMaterial(material);
    if (tubeType == TubeType::Normal) {
        for (const Ref<Renderer>& extra : ExtraNormalRenderers())
            if (extra) extra->SetMaterial(material);
        SetJunctionMaterial(0, material);
    }
    if (tubeType == TubeType::Closed)
        for (const Ref<Renderer>& below : renderer->Owner().FindAllBelow<Renderer>(true))
            if (below->Owner().HasTag("tube") || below->Owner().HasTag("tubeOuter")) below->SetMaterial(material);
    if (updateScale) SetTextureTilingY(*renderer);
    ApplyClosedTubeTransparency();
    ApplyClosedTubePattern();
}

void TubeSceneController::ApplyRaceMaterial(Renderer& renderer) {
    if (fixedMaterial) {
        SetTextureTilingY(renderer);
        ApplyClosedTubeTransparency();
        ApplyClosedTubePattern();
    } else {
        SetMaterial(ColorManager::TubeMaterial(), true);
    }
}

void TubeSceneController::SetTextureTilingY(Renderer& renderer) {
    renderer.Properties().SetVector(MainTexStId, TilingOf(renderer, 0));
    if (tubeType != TubeType::Normal || !_extraNormalRenderers) return;
    for (const Ref<Renderer>& extra : *_extraNormalRenderers)
        if (extra) extra->Properties().SetVector(MainTexStId, TilingOf(*extra, 0));
}

// The open half keeps the colour of the race; the roof over it, and what stands first below that, is clear.
void TubeSceneController::ApplyClosedTubeTransparency() {
    if (tubeType != TubeType::Closed || !closedTubeMeshRenderer || !ClosedTubeTransparency::IsEnabled()) return;
    const auto clear = [](Renderer& renderer) {
        if (const Ref<Material> copy = ClosedTubeTransparency::GetTransparentMaterial(renderer.GetMaterial()))
            renderer.SetMaterial(copy);
    };
    clear(*closedTubeMeshRenderer);
    const Ref<SceneObject> first = closedTubeMeshRenderer->Owner().Child(0);
    if (const Ref<Renderer> below = first ? first->GetComponent<Renderer>() : nullptr) clear(*below);
}

void TubeSceneController::ApplyClosedTubePattern() {
    for (const Ref<Renderer>& renderer : Owner().FindAllBelow<Renderer>(true)) {
        if (tubeType == TubeType::Closed) {
            renderer->Properties().SetFloat(VolumeShadingId, 0);
            renderer->Properties().SetFloat(PatternHeightId, 2);
        } else if (const Ref<Material> material = renderer->HasProperties() ? renderer->GetMaterial() : nullptr) {
            for (const NameId name : {VolumeShadingId, PatternHeightId})
                if (material->HasProperty(name)) renderer->Properties().SetFloat(name, material->GetFloat(name));
        }
    }
}

// Patterns and water run on from tube to tube.
void TubeSceneController::RunAlong(float from, float to) {
    if (IsBackward()) std::swap(from, to);
    const Vector4 along{from, (to - from) / Max(length, 1.0f), 0, 0};
    for (const Ref<Renderer>& renderer : Owner().FindAllBelow<Renderer>())
        renderer->Properties().SetVector(AlongId, along);
}

void TubeSceneController::RestoreLooks() {
    for (const Authored::Look& known : authored->looks) {
        if (!known.renderer) continue;
        known.renderer->materials = known.materials;
        known.renderer->Properties() = {};
        for (int i = 0; i < int(known.materials.size()); ++i)
            if (known.renderer->HasSubmeshProperties(i)) known.renderer->SubmeshProperties(i) = {};
    }
}

Ref<Renderer> TubeSceneController::BraidJunctionSurface() {
    if (!isBraidStrand) return nullptr;
    if (!_braidJunctionSurface) {
        const Ref<SceneObject> surface = Owner().Find("Junction/Surface");
        _braidJunctionSurface = surface ? surface->GetComponent<Renderer>() : nullptr;
    }
    return *_braidJunctionSurface;
}

void TubeSceneController::SetJunctionMaterial(int submesh, Ref<Material> material) {
    const Ref<Renderer> surface = BraidJunctionSurface();
    if (!surface || !material || submesh >= int(surface->materials.size())) return;
    surface->SetMaterial(material, submesh);
    surface->SubmeshProperties(submesh).SetVector(MainTexStId, TilingOf(*surface, submesh));
}

void TubeSceneController::SetBraidJunctionLaneMaterials(Ref<Material> left, Ref<Material> right) {
    const Ref<Renderer> surface = BraidJunctionSurface();
    if (!surface) return;
    SetJunctionMaterial(1, left ? left : surface->GetMaterial());
    SetJunctionMaterial(2, right ? right : surface->GetMaterial());
}

bool TubeSceneController::ShouldBypassSegmentVisibilityLod() const {
    return isFirstScene || isFinishScene || isLaneFinishEnd || isCutTube || isCutTubeEnd;
}

void TubeSceneController::GetSegmentHeightRange(float& minY, float& maxY) const {
    minY = maxY = Owner().Position().y;
    if (!splineComputer) return;
    const SplineCurve& curve = splineComputer->Curve();
    const float start = curve.Evaluate(0).position.y, end = curve.Evaluate(1).position.y;
    minY = Min(start, end);
    maxY = Max(start, end);
}

void TubeSceneController::SetSegmentMeshesVisible(bool visible) {
    for (const Ref<Renderer>& renderer :
         {meshRenderer, closedTubeMeshRenderer, downwardTubeMeshRenderer, cutTubeMeshRenderer})
        if (renderer) renderer->SetEnabled(visible);
    if (!_cachedWaterVisualRoots) {
        _cachedWaterVisualRoots.emplace();
        const auto collect = [&](const SceneObject& object, const auto& next) -> void {
            for (SceneObject* const child : object.Children()) {
                if (child->HasTag(WaterTag)) _cachedWaterVisualRoots->push_back(child);
                next(*child, next);
            }
        };
        collect(Owner(), collect);
    }
    for (const Ref<SceneObject>& water : *_cachedWaterVisualRoots)
        if (water) water->SetActive(visible);
}

}  // namespace flumeway
