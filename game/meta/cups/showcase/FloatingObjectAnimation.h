// Bobs an object back and forth from the place where it was authored.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"

namespace flumeway {

class FloatingObjectAnimation : public engine::Component {
    COMPONENT_TYPE(FloatingObjectAnimation, engine::Component)

public:
    bool _randomDelayOnEnable = false;  // up to a second, so that several don't move in step
    float xDuration = 1;                // seconds, one way
    float xOffset = 10;                 // in the parent's units; 0: no motion
    float yDuration = 1;
    float yOffset = 10;
    engine::Ease ease = engine::Ease::InOutSine;

    void Play();
    void Stop();  // back to its place

protected:
    void OnCreate() override { startPosition = Owner().LocalPosition(); }
    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    engine::TweenHandle Swing(float engine::Vector3::*axis, float offset, float duration);

    engine::Vector3 startPosition;
    engine::TweenHandle delayHandle;
    engine::TweenHandle xHandle;
    engine::TweenHandle yHandle;
};

}  // namespace flumeway
