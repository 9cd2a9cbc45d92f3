// A window on a larger rectangle, moved by dragging. A fling runs on and slows down; beyond its ends the
// content gives way and springs back.
#pragma once

#include "engine/core/Event.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/RectTransform.h"

namespace engine {

enum class ScrollMovement { Unrestricted, Elastic, Clamped };
ENUM_NAMES(ScrollMovement, Unrestricted, Elastic, Clamped)

class ScrollView final : public Component, public DragHandler {
    COMPONENT_TYPE(ScrollView, Component)

public:
    Ref<RectTransform> content;
    Ref<RectTransform> viewport;  // none: its own rectangle
    bool horizontal = false, vertical = true;
    ScrollMovement movement = ScrollMovement::Elastic;
    float elasticity = 0.1f;  // seconds to spring back
    bool inertia = true;
    float decelerationRate = 0.135f;  // share of the speed that is left after a second

    Event<Vector2> Changed;  // the normalised position, whenever the content moved

    // 0, 0: the lower left end of the content is in view; 1, 1: the upper right one.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 value);
    void SetVerticalPosition(float value) { SetNormalizedPosition({NormalizedPosition().x, value}); }
    Vector2 Velocity() const { return velocity; }  // units per second
    void StopMovement() { velocity = {}; }
    RectTransform& Viewport() const;

    void OnDragPrepare(PointerEvent& event) override;
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;

protected:
    void OnLateFrame() override;
    void OnDisable() override;

private:
    Rect ContentRect() const;                // in the viewport's space
    Vector2 Overshoot(Vector2 moved) const;  // how far it must come back, were it moved so
    void MoveContent(Vector2 position);
    Vector2 velocity, lastPosition, lastNormalized, dragStart, contentStart;
    bool isDragging = false;
};

}  // namespace engine
