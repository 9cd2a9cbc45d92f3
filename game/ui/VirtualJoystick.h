// A stick under the finger, for who glides and dives. Its base stands where the finger came down, and its handle
// follows. It works only where its feature is on.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace engine {
class Canvas;
class RectTransform;
}  // namespace engine

namespace flumeway {

class VirtualJoystick : public SingletonMB<VirtualJoystick> {
    COMPONENT_TYPE(VirtualJoystick, SingletonMB<VirtualJoystick>)

public:
    engine::Ref<engine::RectTransform> _joystickBaseRect, _joystickHandleRect;  // under the same parent
    engine::Ref<engine::Canvas> _canvas;
    float handleRange = 75;  // canvas units from the base to a full direction
    float deadZone = 0.1f;   // shorter directions count as none
    bool alwaysHideVisuals = false;

    engine::Vector2 InputDirection() const { return _inputDirection; }  // no longer than 1
    void SetEnabled(bool on);                                           // a finger that is down already takes it
    void SimulateTouchStart(engine::Vector2 screenPosition);
    void SimulateTouchMove(engine::Vector2 screenPosition) { UpdateTouch(screenPosition); }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    static bool IsFeatureOn();
    bool MayBeTouched() const;
    void BeginTouch(engine::Vector2 screenPosition, int finger);
    void UpdateTouch(engine::Vector2 screenPosition);
    void EndTouch();
    void Show(bool visible);
    engine::Vector2 ToBaseSpace(engine::Vector2 screenPosition) const;

    engine::Vector2 _inputDirection;
    engine::Vector2 basePosition;  // in its parent's rectangle
    int _activeFingerId = -1;      // -1: none
    bool isEnable = false, isVisible = false;
};

// Turns an arc on the stick's base to where the stick points.
class JoystickArcRotator : public engine::Component {
    COMPONENT_TYPE(JoystickArcRotator, engine::Component)

public:
    engine::Ref<engine::RectTransform> arcTransform;
    float rotationOffset = 0;  // degrees; 0 for a picture that points to the right

protected:
    void OnFrame() override;
};

}  // namespace flumeway
