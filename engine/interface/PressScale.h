// Gives what is pressed its feel: it shrinks under the finger, and springs back past its size.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/EventSystem.h"

namespace engine {

class PressScale final : public Component, public PointerDownHandler, public PointerUpHandler {
    COMPONENT_TYPE(PressScale, Component)

public:
    float pressed = 0.9f, released = 1.1f;  // times its own scale
    float duration = 0.15f;                 // seconds for each step

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

protected:
    void OnDisable() override;

private:
    Tween To(float scale);
    TweenHandle motion;
    Vector3 own;          // before the press
    bool isDown = false;
};

}  // namespace engine
