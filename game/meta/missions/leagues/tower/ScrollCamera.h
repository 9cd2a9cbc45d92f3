// Films the tower. A drag scrolls, and it glides on after the
// release; a tap that begins on no control is told by an event.
#pragma once

#include "engine/async/Tween.h"
#include "engine/core/Event.h"
#include "engine/picture/Camera.h"

namespace flumeway {

class ScrollCamera : public engine::Component {
    COMPONENT_TYPE(ScrollCamera, engine::Component)

public:
    engine::Event<bool> Touched;  // a touch of its own begins, or ends
    engine::Event<> Tapped;

    void Enable();
    void Disable();
    void SetInputEnabled(bool value) { isInputEnabled = value; }
    void SetMinCameraPosition(float x, float y) { minCameraPosition = {x, y}; }
    void SetMaxCameraPosition(float x, float y) { maxCameraPosition = {x, y}; }

    engine::Vector3 Position() const { return cam->Owner().Position(); }
    void FocusOnPosition(engine::Vector3 position, float duration);  // seconds; at once with 0
    bool IsFocusing() const { return _focusHandle.IsActive(); }
    void CancelFocus() { _focusHandle.Cancel(); }
    void SetNormalizedPositionY(float t);
    float GetVisibleHalfHeightAt(engine::Vector3 position) const;
    static engine::Vector2 GetNormalizedInputPosition(engine::Vector2 screenPosition);

protected:
    void OnFrame() override;

private:
    engine::Vector3 Bounded(engine::Vector3 wanted) const;  // along the axes that scroll
    void StartDrag(engine::Vector2 position);
    void Drag(engine::Vector2 position);
    void EndDrag(engine::Vector2 position);
    void Glide();

    engine::Ref<engine::Camera> cam;
    bool verticalScrollEnabled = true;
    bool horizontalScrollEnabled = true;
    engine::Vector2 minCameraPosition, maxCameraPosition;
    float sensitivity = 1;            // units of the world for a drag across the screen
    float decelerationRate = 0.135f;  // share of the glide that a second takes

    bool isInputEnabled = true;
    bool isDragging = false;
    bool dragExceededThreshold = false;
    engine::Vector2 startDragPosition, lastDragPosition;  // parts of the screen
    engine::Vector2 velocity;                             // units a frame
    engine::TweenHandle _focusHandle;
};

}  // namespace flumeway
