// A turntable: while a finger lies on a preview, dragging turns this object, and letting go spins it on a little.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"

namespace flumeway {

class RotateWithMouse : public engine::Component {
    COMPONENT_TYPE(RotateWithMouse, engine::Component)

public:
    void SetTurnable(bool value, bool isInstant);  // false also turns it back
    void ResetRotation(bool isInstant);

protected:
    void OnCreate() override { resetRotation = Owner().LocalRotation(); }
    void OnFrame() override;

private:
    void EndDrag(engine::Vector2 pointer);

    bool isTurnable = false;
    bool isDragging = false;
    engine::Quaternion resetRotation;
    engine::Vector2 lastMousePosition;
    engine::TweenHandle _rotationHandle;  // its spin, or its way back
};

}  // namespace flumeway
