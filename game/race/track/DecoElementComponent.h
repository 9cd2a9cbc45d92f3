// A decoration beside the slide. Some do something when the player rides through their volume: whoever is an
// IDecoCollisionHandler on it, above it or below it is told.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class CharRigidController;
struct DecoElementPlacement;

class IDecoCollisionHandler {
public:
    virtual ~IDecoCollisionHandler() = default;
    virtual void OnDecoCharacterTriggerEnter(engine::Ref<CharRigidController> rider) = 0;
};

class DecoElementComponent : public engine::Component {
    COMPONENT_TYPE(DecoElementComponent, engine::Component)

public:
    std::string Address;  // of its template
    bool UseSplineAnchor = true;
    int AnchorTubeIndex = -1;
    float AnchorSplinePercent = 0.5f;
    engine::Vector3 LocalOffsetFromSpline, LocalEulerAngles;
    bool OverrideDistanceLod = false;
    float ActiveDistance = 200, InactiveDistance = 230;

    void NotifyCharacterCollision(engine::Ref<CharRigidController> rider);
    void CacheCollisionHandler(engine::Ref<IDecoCollisionHandler> handler);

private:
    engine::Ref<IDecoCollisionHandler> FindCollisionHandler() const;
    engine::Ref<IDecoCollisionHandler> _cachedCollisionHandler;
    bool _hasResolvedCollisionHandler = false;
};

// A decoration's one volume, as authored levels keep it: in the decoration's own space.
struct DecoColliderUtility {
    static void CaptureColliderData(engine::Ref<engine::SceneObject> root, DecoElementPlacement& placement);
    static void ApplyColliderPolicy(engine::Ref<engine::SceneObject> instance, const DecoElementPlacement& placement);
};

// Things that are switched on, with their particles, when the player comes; once in a race if _triggerOnce says so.
class FxDecoBehaviour : public engine::Component, public IDecoCollisionHandler {
    COMPONENT_TYPE(FxDecoBehaviour, engine::Component)

public:
    std::vector<engine::Ref<engine::SceneObject>> _objectsToEnable;
    bool _disableTargetsOnAwake = true;
    bool _triggerOnce = true;

    void OnDecoCharacterTriggerEnter(engine::Ref<CharRigidController> rider) override;

protected:
    virtual void SetEffectActive(bool active);
    bool _hasTriggered = false;
};

class FxConfettiDecoBehaviour : public FxDecoBehaviour {  // ready again for every race
    COMPONENT_TYPE(FxConfettiDecoBehaviour, FxDecoBehaviour)

public:
    void OnDecoCharacterTriggerEnter(engine::Ref<CharRigidController> rider) override;

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void PrepareForRace();
    void StopTriggeredEffects();
};

class FxWinFireworksDecoBehavior : public FxConfettiDecoBehaviour {
    COMPONENT_TYPE(FxWinFireworksDecoBehavior, FxConfettiDecoBehaviour)
};

class FxWaterScreenSplashDecoBehavior : public FxDecoBehaviour {  // without targets, its own particles
    COMPONENT_TYPE(FxWaterScreenSplashDecoBehavior, FxDecoBehaviour)

protected:
    void OnStart() override;
    void SetEffectActive(bool active) override;
};

}  // namespace flumeway
