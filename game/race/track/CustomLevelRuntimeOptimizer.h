// Puts collectables to sleep that are far from the player, and wakes them again. It stands on the level generator's
// object while a level has many of them; what registers before that waits.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class ParticleSystem;
}

namespace flumeway {

class CollectableController;

class CustomLevelRuntimeOptimizer : public engine::Component {
    COMPONENT_TYPE(CustomLevelRuntimeOptimizer, engine::Component)

public:
    using Collectable = engine::Ref<CollectableController>;
    static constexpr float DefaultActiveDistance = 200;    // what sleeps wakes below this
    static constexpr float DefaultInactiveDistance = 230;  // what is awake sleeps beyond this

    static void Activate();
    static void Deactivate();  // wakes all and forgets them
    static void RefreshDistanceLod();
    static void TryRegister(Collectable collectable);
    static void Unregister(Collectable collectable);
    static bool IsTrackedByDistanceLod(Collectable collectable);
    void CheckDistanceLod(float time);

    struct Distances {
        float active, inactive;
    };
    static Distances ResolveDistanceLod(bool useOverride, float activeDistance, float inactiveDistance);
    static Distances ResolveDistanceLodSqr(bool useOverride, float activeDistance, float inactiveDistance);

protected:
    void OnEnable() override;
    void OnDestroy() override;

private:
    void ApplyDistanceLod();
    void RaceClockStarted() { _nextCheckTime = 0; }
    void StepStarted();

    std::vector<Collectable> _collectables;
    engine::Ref<engine::SceneObject> _playerTransform;
    float _nextCheckTime = 0;  // race seconds
};

// The same for the particles of one decoration.
class DecoParticleDistanceLod : public engine::Component {
    COMPONENT_TYPE(DecoParticleDistanceLod, engine::Component)

public:
    void Configure(bool useOverride, float activeDistance, float inactiveDistance);
    void ApplyDefaultDistances() { Configure(false, 0, 0); }
    void InitializeAfterPlacement() { ApplyState(true); }  // once the decoration stands in its place

protected:
    void OnCreate() override;
    void OnStart() override { ApplyState(true); }
    void OnFrame() override;

private:
    void ApplyState(bool force);
    void Switch(bool on);

    std::vector<engine::Ref<engine::ParticleSystem>> _particleSystems;
    engine::Ref<engine::SceneObject> _playerTransform;
    bool _particlesActive = false, _hasAppliedInitialState = false;
    double _nextCheckTime = 0;
    CustomLevelRuntimeOptimizer::Distances squares{};
};

}  // namespace flumeway
