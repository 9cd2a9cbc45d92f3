/*
 * Keeps a number within its range and shows it through the anchors of fill and handle. Presses and
 * drags become a share of the track, and Set takes it from there, as it does for values from code.
 */
#include "engine/interface/Selectable.h"

namespace engine {

FIELDS(Slider, minValue, maxValue, value, wholeNumbers, direction, fillRect, handleRect)

void Slider::SetRange(float min, float max) {
    minValue = min;
    maxValue = max;
    Set(value, false);
    // Set returns early while the value still fits, but its share may be another: 5 is half of 0
    // to 10 and a quarter of 0 to 20.
    ShowValue();
}
void Slider::SetValue(float next) { Set(next, false); }

void Slider::Set(float next, bool quietly) {
    next = Clamp(next, minValue, Max(minValue, maxValue));
    if (wholeNumbers) next = Round(next);
    if (next == value) return;
    // Stored and shown before the event, so that listeners find the new value.
    value = next;
    ShowValue();
    if (!quietly) Changed.Raise(value);
}

void Slider::ShowValue() {
    const float share = NormalizedValue();
    const auto put = [&](const Ref<RectTransform>& rect, float from) {
        if (!rect) return;
        Vector2 min = rect->AnchorMin(), max = rect->AnchorMax();
        if (direction == Axis::Horizontal) min.x = from, max.x = share;
        else min.y = from, max.y = share;
        rect->SetAnchors(min, max);
    };
    // The fill stretches from 0 to the share; the handle has both anchors at the share and only
    // moves.
    put(fillRect, 0);
    put(handleRect, share);
}

void Slider::Follow(PointerEvent& event) {
    const Ref<SceneObject> track = handleRect ? handleRect->Owner().Parent()
                                   : fillRect ? fillRect->Owner().Parent()
                                              : Ref(&Owner());
    const RectTransform* const rect = track ? RectTransform::Of(*track) : nullptr;
    Vector2 local;
    if (!rect || !IsInteractable() || !rect->ScreenToLocal(event.position, local)) return;
    const Rect room = rect->GetRect();
    SetNormalizedValue(direction == Axis::Horizontal ? InverseLerp(room.x, room.Right(), local.x)
                                                     : InverseLerp(room.y, room.Top(), local.y));
}
void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Follow(event);
}
void Slider::OnDrag(PointerEvent& event) { Follow(event); }

void Slider::OnEnable() {
    Selectable::OnEnable();
    ShowValue();
}
void Slider::OnFieldsRead() { ShowValue(); }

}  // namespace engine
