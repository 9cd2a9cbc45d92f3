// Motions that go on as long as their element is shown: floating, rocking, pulsing, shaking now and then, turning. Each
// puts its element back to how it was created, so a layout must have placed it by then.
#pragma once

#include "engine/interface/ShineEffect.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/ui/IUIAnimation.h"

namespace engine {
class Renderer;
}

namespace flumeway {

enum class PlayTrigger { OnStart = 0, OnEnabled = 1 };
ENUM_NAMES(PlayTrigger, OnStart, OnEnabled)
enum class FloatAxis { X = 0, Y = 1 };
ENUM_NAMES(FloatAxis, X, Y)
enum class RotateAxis { X = 0, Y = 1, Z = 2 };
ENUM_NAMES(RotateAxis, X, Y, Z)

// With a renderer on its object it plays while that is seen; else only when it is told to.
class UIFloatingAnimation : public engine::Component, public IUIAnimation {
    COMPONENT_TYPE(UIFloatingAnimation, engine::Component)

public:
    void Play() override;
    void Stop() override;

protected:
    void OnCreate() override;

private:
    void BecameVisible();

    FloatAxis axis = FloatAxis::X;
    float duration = 1, offset = 10;  // seconds one way; units
    engine::Ease ease = engine::Ease::InOutSine;
    float initialDelay = 0;
    engine::Vector3 startPosition;
    engine::TweenHandle _handle;
};

class UIRotatingAnimation : public engine::Component, public IUIAnimation {
    COMPONENT_TYPE(UIRotatingAnimation, engine::Component)

public:
    void Play() override;
    void Stop() override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    void PlayDelayed();

    RotateAxis axis = RotateAxis::X;
    float duration = 1, angleOffset = 90;  // degrees to each side
    engine::Ease ease = engine::Ease::InOutSine;
    float initialDelay = 0;
    PlayTrigger playTrigger = PlayTrigger::OnEnabled;
    engine::Quaternion startRotation;
    MotionGroup _motions;
};

class UIScalingAnimation : public engine::Component, public IUIAnimation {
    COMPONENT_TYPE(UIScalingAnimation, engine::Component)

public:
    void Play() override;
    void Stop() override;

protected:
    void OnCreate() override;
    void OnEnable() override { Play(); }
    void OnDisable() override { Stop(); }

private:
    engine::Vector3 scaleFactor{1.2f, 1.2f, 1.2f};  // the scale at the other end
    float duration = 1;
    engine::Ease ease = engine::Ease::InOutSine;
    engine::Vector3 originalScale;
    engine::TweenHandle _handle;
};

class UIShakingAnimation : public engine::Component, public IUIAnimation {
    COMPONENT_TYPE(UIShakingAnimation, engine::Component)

public:
    void Play() override;
    void Stop() override;

protected:
    void OnCreate() override;
    void OnEnable() override { Play(); }
    void OnDisable() override { Stop(); }

private:
    float duration = 0.2f, interval = 2.5f;  // seconds: of a shake, and of the rest before them
    float shakeStrength = 10;                // degrees
    int shakeCount = 3;
    engine::Vector3 startRotation;
    engine::TweenHandle _handle;
};

// Turns on and on, and stays where it is stopped.
class RotateLoop : public engine::Component {
    COMPONENT_TYPE(RotateLoop, engine::Component)

public:
    void Play();
    void Kill() { _rotateHandle.Cancel(); }

protected:
    void OnEnable() override { Play(); }
    void OnDisable() override { Kill(); }

private:
    float loopCompletionTime = 2;  // seconds for a turn
    int loopAmount = -1;           // -1: for ever
    RotateAxis axis = RotateAxis::Z;
    bool isLocal = true, isClockWise = true, useUnscaledTime = false;
    engine::TweenHandle _rotateHandle;
};

class PlayUIShinyOnEnable : public engine::Component {
    COMPONENT_TYPE(PlayUIShinyOnEnable, engine::Component)

public:
    engine::Ref<engine::ShineEffect> shiny;

protected:
    void OnEnable() override;
};

}  // namespace flumeway
