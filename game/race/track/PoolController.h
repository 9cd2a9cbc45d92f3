// The pool that the track ends in. Riders finish when they enter its water.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class MeshRenderer;
}

namespace flumeway {

class PoolController : public engine::Component {
    COMPONENT_TYPE(PoolController, engine::Component)

public:
    engine::Ref<engine::SceneObject> PoolWater;    // the body of water, tagged "poolWater"
    engine::Ref<engine::SceneObject> FxWaterPool;  // off from the first frame on; may be none
    engine::Ref<engine::MeshRenderer> _poolWaterSurfaceRenderer;

    static int RegisteredCount();  // of enabled pools
    static void ApplyAllPoolWaterMaterials();
    bool TryGetWaterSurfaceBounds(engine::Bounds& bounds) const;  // in the world; empty and false without a surface
    bool IsInPool(engine::Vector3 place) const;                   // or above it
    float WaterHeightAt(engine::Vector3 place) const;             // the pool's within its rim, the sea's elsewhere
    float SeenWaterHeightAt(engine::Vector3 place) const;         // the same, as it is drawn
    // Where who touches the pool's edge has so many metres of water round him; places further out stay as they are.
    engine::Vector3 InsideRim(engine::Vector3 place, float room, float furthest = 16) const;
    engine::Vector3 SplashPlace(engine::Vector3 place, float room) const;  // of a crown of water, as it is drawn
    std::optional<float> BeachHeightAt(engine::Vector3 place) const;       // none where there is water

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    static constexpr float Rim = 15;  // metres from the middle, before anything enlarges the island

    engine::Vector2 FromMiddle(engine::Vector3 place) const;
    void ApplyPoolWaterMaterial();
    void OnEnvironmentAdded(bool isStartEnvironment);
    void OnEnterPool();
};

}  // namespace flumeway
