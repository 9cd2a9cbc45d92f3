// Turns a transform of a rider about its vertical axis as if it were heavy: it swings into the turns of the rider's
// body, a little late, and comes back to rest when they end.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/scene/Component.h"

#include <map>

namespace flumeway {

class CharController;
class PathFollower;
enum class TubeType;

// How it swings in one kind of tube.
class IntertiaRotationConfig : public engine::DataAsset {
    OBJECT_TYPE(IntertiaRotationConfig, engine::DataAsset)

public:
    ::flumeway::TubeType tubeType{};
    float turnDetectionDeadzone = 0.01f;  // degrees in a frame that are no turn yet
    float localTurnStrengthFactor = 1;    // degrees of swing for each degree a second
    float reactionSmoothTime = 0.1f;      // seconds until the swing's aim has followed a turn
    float directFollowDampFactor = 100;   // how fast it stops swinging off the tube, per second
    float followSmoothTime = 0.15f;       // seconds until the transform has followed its aim
};

class InertiaRotation : public engine::Component {
    COMPONENT_TYPE(InertiaRotation, engine::Component)

public:
    using Transform = engine::Ref<engine::SceneObject>;

    Transform rig;
    engine::Ref<IntertiaRotationConfig> defaultRotationConfig;  // for tubes without one of their own
    std::vector<engine::Ref<IntertiaRotationConfig>> _configs;

    // Nothing happens before. Without a follower the default settings hold everywhere.
    void Init(engine::Ref<CharController> charController, Transform target, engine::Ref<PathFollower> pathFollower);
    void SnapRigLocalRotation(engine::Quaternion localRotation);  // its new place of rest
    engine::Ref<IntertiaRotationConfig> GetCurrentConfig();

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    void Swing();
    void Rest();
    void Apply();
    void OnGameCompleted();

    std::map<TubeType, engine::Ref<IntertiaRotationConfig>> _configsMap;
    engine::Ref<IntertiaRotationConfig> fallback;  // where none is set
    Transform _target;
    engine::Ref<PathFollower> _pathFollower;
    engine::Ref<CharController> _charController;
    float _lastTargetYaw = 0;
    engine::Vector3 restAngles;  // the rig's own
    float _orbitalLocalYaw = 0, _angularVelocityY = 0;
    float _smoothedTurnOffset = 0, _turnOffsetVelocity = 0;  // what the yaw strives for, from its rest
};

}  // namespace flumeway
