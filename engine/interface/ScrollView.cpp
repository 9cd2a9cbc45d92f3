/*
 * Moves the content's anchored position by drag, fling and spring, measuring both rectangles in
 * the viewport's space. OnDrag sets the place straight from the pointer, while OnLateFrame gathers
 * speed during the drag and afterwards runs the fling or the way back. Both rely on Overshoot for
 * the distance to the nearest allowed place. Changed is raised from OnLateFrame alone, after the
 * frame's movement, so moves made in code are reported there too.
 */
#include "engine/interface/ScrollView.h"

#include "engine/core/Time.h"

#include <cmath>

namespace engine {

FIELDS(ScrollView, content, viewport, horizontal, vertical, movement, elasticity, inertia, decelerationRate)

RectTransform& ScrollView::Viewport() const { return viewport ? *viewport : *RectTransform::Of(Owner()); }

// In the viewport's space.
Rect ScrollView::ContentRect() const {
    const Matrix4 toView = Viewport().Owner().World().AffineInverse() * content->Owner().World();
    const Rect rect = content->GetRect();
    const Vector3 a = toView.Point({rect.x, rect.y}), b = toView.Point({rect.Right(), rect.Top()});
    return {Min(a.x, b.x), Min(a.y, b.y), Abs(b.x - a.x), Abs(b.y - a.y)};
}

Vector2 ScrollView::Overshoot(Vector2 moved) const {
    if (movement == ScrollMovement::Unrestricted) return {};
    const Rect view = Viewport().GetRect(), rect = ContentRect();
    // Content that is smaller than the view rests at its beginning: left, and top.
    const auto along = [](float low, float high, float viewLow, float viewHigh, bool restsHigh) {
        if (high - low <= viewHigh - viewLow) return restsHigh ? viewHigh - high : viewLow - low;
        // In a view from -50 to 50, larger content whose low end is at -30 leaves a gap of 20, so
        // the answer is -20.
        return low > viewLow ? viewLow - low : high < viewHigh ? viewHigh - high : 0;
    };
    return {horizontal ? along(rect.x + moved.x, rect.Right() + moved.x, view.x, view.Right(), false) : 0,
            vertical ? along(rect.y + moved.y, rect.Top() + moved.y, view.y, view.Top(), true) : 0};
}

void ScrollView::MoveContent(Vector2 position) {
    const Vector2 now = content->AnchoredPosition();
    if (!horizontal) position.x = now.x;
    if (!vertical) position.y = now.y;
    if (position != now) content->SetAnchoredPosition(position);
}

Vector2 ScrollView::NormalizedPosition() const {
    if (!content) return {};
    const Rect view = Viewport().GetRect(), rect = ContentRect();
    const auto share = [](float low, float high, float viewLow, float viewHigh) {
        const float hidden = (high - low) - (viewHigh - viewLow);
        // With content of 300 and a view of 100, 200 are hidden; a low end 50 below the view gives
        // 50 / 200 = 0.25. When nothing is hidden, the division is avoided and the answer is 0 or
        // 1.
        return hidden <= 0.001f ? (viewLow > low ? 1.0f : 0.0f) : (viewLow - low) / hidden;
    };
    return {share(rect.x, rect.Right(), view.x, view.Right()), share(rect.y, rect.Top(), view.y, view.Top())};
}

void ScrollView::SetNormalizedPosition(Vector2 value) {
    if (!content) return;
    const Rect view = Viewport().GetRect(), rect = ContentRect();
    const Vector2 hidden(Max(rect.width - view.width, 0.0f), Max(rect.height - view.height, 0.0f));
    Vector2 move = Vector2(view.x, view.y) - hidden * value - Vector2(rect.x, rect.y);
    // Content that fits vertically goes to the top, where Overshoot lets it rest; at the bottom it
    // would be pulled back up.
    if (hidden.y == 0) move.y = view.Top() - rect.Top();
    MoveContent(content->AnchoredPosition() + move);
}

void ScrollView::OnDragPrepare(PointerEvent&) { velocity = {}; }

void ScrollView::OnDragBegin(PointerEvent& event) {
    if (!content || !IsActiveAndEnabled()) return;
    isDragging = Viewport().ScreenToLocal(event.position, dragStart);
    contentStart = lastPosition = content->AnchoredPosition();
}

// Pulled beyond its end, the content follows ever more slowly.
static float Stretched(float over, float room) {
    // In a room of 100, a pull of 100 shows as (1 - 1 / 1.55) * 100, about 35.5; the result stays
    // below the room however far the pull.
    return (1 - 1 / (Abs(over) * 0.55f / Max(room, 1.0f) + 1)) * room * Sign(over);
}

void ScrollView::OnDrag(PointerEvent& event) {
    Vector2 at;
    if (!isDragging || !content || !Viewport().ScreenToLocal(event.position, at)) return;
    // Measured from the start of the drag, not from the last event, so the damping beyond an end
    // does not add up.
    Vector2 position = contentStart + at - dragStart;
    const Vector2 back = Overshoot(position - content->AnchoredPosition());
    position += back;
    if (movement == ScrollMovement::Elastic) {
        const Vector2 room = Viewport().Size();
        if (back.x != 0) position.x -= Stretched(back.x, room.x);
        if (back.y != 0) position.y -= Stretched(back.y, room.y);
    }
    MoveContent(position);
}
void ScrollView::OnDragEnd(PointerEvent&) { isDragging = false; }

void ScrollView::OnLateFrame() {
    if (!content) return;
    const float delta = Time::UnscaledDelta();
    const Vector2 back = Overshoot({});
    Vector2 position = content->AnchoredPosition();
    if (!isDragging && delta > 0 && (back != Vector2() || velocity != Vector2())) {
        const auto step = [&](float& place, float& speed, float over) {
            if (movement == ScrollMovement::Elastic && over != 0) {
                place = SmoothDamp(place, place + over, speed, elasticity, Infinity, delta);
                if (Abs(speed) < 1) speed = 0;
                if (speed == 0) place += Abs(over) < 1 ? over : 0;
            } else if (inertia) {
                // The power makes the slowing independent of the frame rate: at 0.135, a speed of
                // 1000 is 135 after one second, in however many frames.
                speed *= std::pow(decelerationRate, delta);
                if (Abs(speed) < 1) speed = 0;
                place += speed * delta;
            } else {
                speed = 0;
            }
        };
        if (horizontal) step(position.x, velocity.x, back.x);
        if (vertical) step(position.y, velocity.y, back.y);
        if (movement == ScrollMovement::Clamped) position += Overshoot(position - content->AnchoredPosition());
        MoveContent(position);
    } else if (isDragging && inertia && delta > 0) {
        // Blends toward this frame's speed, at 60 frames a second by a sixth, so one uneven frame
        // does not decide the fling.
        velocity = Lerp(velocity, (position - lastPosition) / delta, delta * 10);
    }
    lastPosition = content->AnchoredPosition();
    const Vector2 normalized = NormalizedPosition();
    if (normalized == lastNormalized) return;
    lastNormalized = normalized;
    Changed.Raise(normalized);
}
void ScrollView::OnDisable() {
    isDragging = false;
    velocity = {};
}

}  // namespace engine
