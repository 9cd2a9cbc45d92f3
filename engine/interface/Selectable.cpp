/*
 * Derives one look from whether the control is usable, pressed, pointed at and selected, and shows
 * it as a tint or another picture. Pointer and selection handlers change a flag and call Show,
 * which acts when the state differs from the one shown; OnLateFrame repeats that test and advances
 * the fade. Button adds clicks, which run through both a list from data and an event.
 */
#include "engine/interface/Selectable.h"

#include "engine/core/Time.h"
#include "engine/interface/Canvas.h"

namespace engine {

FIELDS(StateColors, normal, highlighted, pressed, selected, disabled, multiplier, fadeDuration)
FIELDS(StateSprites, highlighted, pressed, selected, disabled)
FIELDS(Selectable, interactable, targetGraphic, transition, colors, sprites)
FIELDS(Button, clicks)

void Selectable::SetInteractable(bool value) {
    interactable = value;
    if (!value) isPressed = false;
    Show(false);
}
bool Selectable::IsInteractable() const { return interactable && CanvasGroup::IsInteractable(Owner()); }

Ref<Graphic> Selectable::TargetGraphic() const {
    return targetGraphic ? targetGraphic : Owner().GetComponent<Graphic>();
}

void Selectable::OnPointerDown(PointerEvent&) {
    if (!IsInteractable()) return;
    isPressed = true;
    if (const Ref<EventSystem> events = EventSystem::Current()) events->Select(&Owner());
    Show(false);
}
void Selectable::OnPointerUp(PointerEvent&) {
    isPressed = false;
    Show(false);
}
void Selectable::OnPointerEnter(PointerEvent&) {
    isInside = true;
    Show(false);
}
void Selectable::OnPointerExit(PointerEvent&) {
    isInside = false;
    Show(false);
}
void Selectable::OnSelect() {
    isSelected = true;
    Show(false);
}
void Selectable::OnDeselect() {
    isSelected = false;
    Show(false);
}

void Selectable::OnEnable() { Show(true); }
void Selectable::OnDisable() { isPressed = isInside = isSelected = false; }

Selectable::State Selectable::Current() const {
    if (!IsInteractable()) return State::Disabled;
    // A press that slides outside does not count as pressed; the control then shows as selected if
    // it is.
    if (isPressed && isInside) return State::Pressed;
    return isSelected ? State::Selected : isInside ? State::Highlighted : State::Normal;
}

void Selectable::Show(bool atOnce) {
    if (transition == PressLook::None) return;
    const State state = Current();
    const Ref<Graphic> graphic = TargetGraphic();
    if (!graphic || (state == shown && !atOnce)) return;
    shown = state;
    if (transition == PressLook::OtherPicture) {
        const Ref<Sprite> swapped[] = {nullptr, sprites.highlighted, sprites.pressed, sprites.selected,
                                       sprites.disabled};
        if (Image* const image = dynamic_cast<Image*>(graphic.Get())) image->SetOverrideSprite(swapped[int(state)]);
        return;
    }
    const Color wanted[] = {colors.normal, colors.highlighted, colors.pressed, colors.selected, colors.disabled};
    const Color next = wanted[int(state)];
    // Starts from the present tint, so a fade that is interrupted goes on without a jump.
    from = graphic->Tint();
    to = {next.r * colors.multiplier, next.g * colors.multiplier, next.b * colors.multiplier, next.a};
    // A fade of 1 is finished, which also keeps OnLateFrame from dividing by a duration of 0.
    fade = atOnce || colors.fadeDuration <= 0 ? 1 : 0;
    if (fade == 1) graphic->SetTint(to);
}

void Selectable::OnLateFrame() {
    if (transition == PressLook::None) return;
    Show(false);  // a canvas group may have changed what is possible
    if (fade >= 1) return;
    // With a duration of 0.1, a frame of 0.02 seconds adds 0.2; the cap at 1 makes the last step
    // land on `to`.
    fade = Min(1.0f, fade + Time::UnscaledDelta() / colors.fadeDuration);
    if (const Ref<Graphic> graphic = TargetGraphic()) graphic->SetTint(Lerp(from, to, fade));
}

void Button::ReplaceClicks() {
    clicks.clear();
    Clicked.Clear();
}
void Button::Click() {
    if (!IsActiveAndEnabled() || !IsInteractable()) return;
    // Runs over a copy, as a call may change the list, for instance through ReplaceClicks; it may
    // also destroy the button, and then Clicked is not raised.
    for (const MethodCall& call : std::vector(clicks)) call();
    if (IsAlive()) Clicked.Raise();
}
void Button::OnPointerClick(PointerEvent&) { Click(); }

}  // namespace engine
