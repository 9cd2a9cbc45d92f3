// Projectors ("engine/picture/Projector.h") under a pipeline: each gets a companion that finds what stands in its
// box, and the pipeline's feature draws that again, darkened by the projected picture.
#pragma once

#include "engine/picture/Pipeline.h"
#include "engine/picture/Projector.h"

namespace flumeway {

struct ProjectorMath {
    static constexpr float Half = 0.5f;
    static engine::Matrix4 WorldToProjector(engine::Vector3 position, engine::Quaternion rotation);
    // To 0..1 across the picture; z stays the distance.
    static engine::Matrix4 WorldToCookie(engine::Vector3 position, engine::Quaternion rotation, float orthographicSize,
                                         float aspectRatio);
    // x goes from 0 to 1 along the way.
    static engine::Matrix4 WorldToFalloff(engine::Vector3 position, engine::Quaternion rotation, float nearClip,
                                          float farClip);
    static engine::Bounds WorldBounds(engine::Vector3 position, engine::Quaternion rotation, float orthographicSize,
                                      float aspectRatio, float nearClip, float farClip);
    static int SubMeshesToDraw(int materialCount, int meshSubMeshCount, bool isPartOfStaticBatch);
};

class UrpProjector : public engine::Component {
    COMPONENT_TYPE(UrpProjector, engine::Component)

public:
    static constexpr const char* ShaderResourcePath = "Rendering/ProjectorMultiplyURP";
    static constexpr const char* ShadowTexProperty = "_ShadowTex";
    static constexpr const char* FalloffTexProperty = "_FalloffTex";

    // The projector's companion, made at the first call. None without projector or shader.
    static engine::Ref<UrpProjector> Attach(engine::Ref<engine::Projector> projector);

    static const std::vector<engine::Ref<UrpProjector>>& Active();
    engine::Ref<engine::Material> Material() const { return _material; }
    // In this frame; the lists are parallel.
    const std::vector<engine::Ref<engine::Renderer>>& RenderersInside() const { return _inside; }
    const std::vector<int>& SubMeshCountsInside() const { return _insideSubMeshCounts; }

protected:
    void OnEnable() override;
    void OnLateFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void Initialize(engine::Ref<engine::Projector> projector, const engine::Material& decal);
    void RefreshCandidates();  // at each race start: what is made later is no target before the next

    std::vector<engine::Ref<engine::Renderer>> _candidates, _inside;
    std::vector<int> _candidateSubMeshCounts, _insideSubMeshCounts;
    engine::Ref<engine::Projector> _projector;
    engine::Ref<engine::Material> _material;
};

// Before blended things, for each base camera.
class UrpProjectorPass {
public:
    static constexpr const char* PassName = "URP Projectors";
    void Setup(engine::LayerMask cullingMask) { _cullingMask = cullingMask; }
    void Draw() const;

private:
    engine::LayerMask _cullingMask;
};

class UrpProjectorFeature : public engine::RendererFeature {
    OBJECT_TYPE(UrpProjectorFeature, engine::RendererFeature)

public:
    void DrawBeforeBlended(engine::Camera& camera) override;

private:
    UrpProjectorPass _pass;
};

// A round shadow that can follow the player. It is hidden until something shows its root.
class PlayerBlobShadowProjectorManager : public engine::Component {
    COMPONENT_TYPE(PlayerBlobShadowProjectorManager, engine::Component)

public:
    engine::Ref<engine::SceneObject> playerBlobShadowProjectorRootTransform, playerPositionTransform;
    bool mustAlign = false;

protected:
    void OnStart() override;
    void OnLateFrame() override;
};

}  // namespace flumeway
