// A shake that is laid over whatever pose the camera has after a frame, and taken back before the next physics step.
#pragma once

#include "engine/async/Tween.h"

namespace engine {
class Component;
class SceneObject;
}  // namespace engine

namespace flumeway {

class ImpactShake {
public:
    void Start(engine::Component& owner, float duration, float strength, int vibrato);
    void Apply(engine::SceneObject& lens);
    void TakeBack(engine::SceneObject& lens);
    engine::Vector3 Offset() const { return _impactShakeOffset; }          // now
    engine::Vector3 Applied() const { return _impactShakeOffsetApplied; }  // part of the camera's place

private:
    engine::Vector3 _impactShakeOffset, _impactShakeOffsetApplied;
    engine::TweenHandle _impactShakeHandle;
};

}  // namespace flumeway
