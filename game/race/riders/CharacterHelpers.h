// Small helpers on characters: animators that rest while they are far away, spectators that dance, and hips that are
// lifted in some clips.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/picture/Animator.h"
#include "engine/scene/Component.h"

namespace flumeway {

class CharacterVisualContainer;
class DistanceFromCamera;

class AnimatorOptimizerByDistance : public engine::Component {
    COMPONENT_TYPE(AnimatorOptimizerByDistance, engine::Component)

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Activate() { isActivated = true; }
    void Deactivate() { isActivated = false; }

    engine::Ref<DistanceFromCamera> distanceFromCamera;
    engine::Ref<CharacterVisualContainer> characterVisualContainer;
    engine::Ref<engine::Animator> animator;
    bool isActivated = false;
};

class AudienceCharController : public engine::Component {
    COMPONENT_TYPE(AudienceCharController, engine::Component)

public:
    engine::Ref<engine::Animator> animator;

protected:
    void OnStart() override;

private:
    engine::Routine StartDancing();
};

class GroundOffset : public engine::Component {
    COMPONENT_TYPE(GroundOffset, engine::Component)

public:
    engine::Ref<engine::SceneObject> hips;  // none: the first below whose name ends with "Hips"
    float yOffset = 0;
    std::vector<std::string> liftedClips;

protected:
    void OnEnable() override;
    void OnLateFrame() override;

private:
    float Lift();
    engine::Ref<engine::Animator> animator;
    float _lastRawY = 0;             // as the animation wrote it
    std::optional<float> _lastSetY;  // as it was written here
    float _lastOffset = 0;
};

class CameraCinematicDatas : public engine::DataAsset {
    OBJECT_TYPE(CameraCinematicDatas, engine::DataAsset)

public:
    float RotationSpeed = 11;
    float MovementDuration = 5;
    float MaxRotationAngle = 30;
    float GetReadyDuration = 0.5f;
    engine::Vector3 StartPositionOffsetMin{-5, 3, 0}, StartPositionOffsetMax{5, 5, 25};
};

}  // namespace flumeway
