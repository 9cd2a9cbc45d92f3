/*
 * Switches toggles on and off and keeps those of a group in step. Presses and calls from code meet
 * in Set, which stores and shows the value, switches the others of the group off, and tells its
 * own listeners last.
 */
#include "engine/interface/Selectable.h"

#include <algorithm>

namespace engine {

FIELDS(Toggle, isOn, group, checkmark, onObject, offObject, changes)
FIELDS(ToggleGroup, allowSwitchOff)

void Toggle::ShowValue() {
    if (checkmark) checkmark->SetTint(Color::White().WithAlpha(isOn ? 1.0f : 0.0f));
    if (onObject) onObject->SetActive(isOn);
    if (offObject) offObject->SetActive(!isOn);
}

void Toggle::SetGroup(Ref<ToggleGroup> value) {
    if (group) std::erase(group->toggles, Ref(this));
    group = value;
    if (!group) return;
    std::erase(group->toggles, nullptr);
    if (std::find(group->toggles.begin(), group->toggles.end(), Ref(this)) == group->toggles.end())
        group->toggles.push_back(this);
}

void Toggle::Set(bool value, bool quietly) {
    if (isOn == value) return;
    // In a strict group the one that is on can't be switched off directly; it goes off through
    // SwitchOff when another comes on.
    if (!value && group && !group->allowSwitchOff && group->ActiveToggle() == Ref(this) && IsActiveAndEnabled()) return;
    isOn = value;
    ShowValue();
    // Goes through a copy, since listeners of the others may change the group.
    if (value && group && IsActiveAndEnabled())
        for (const Ref<Toggle>& other : std::vector(group->toggles))
            if (other && other != Ref(this)) other->SwitchOff(quietly);
    if (quietly) return;
    // A call may change the list or destroy this toggle, hence the copy and the check after it.
    for (const MethodCall& call : std::vector(changes)) call();
    if (IsAlive()) Changed.Raise(isOn);
}
void Toggle::SwitchOff(bool quietly) {
    if (!isOn) return;
    isOn = false;
    ShowValue();
    if (quietly) return;
    for (const MethodCall& call : std::vector(changes)) call();
    if (IsAlive()) Changed.Raise(false);
}
void Toggle::SetIsOn(bool value) { Set(value, false); }
void Toggle::SetIsOnQuietly(bool value) { Set(value, true); }

void Toggle::OnPointerClick(PointerEvent&) {
    if (IsActiveAndEnabled() && IsInteractable()) SetIsOn(!isOn);
}
// Data sets only the toggle's side; this enters it in the group's list.
void Toggle::OnCreate() { SetGroup(group); }
void Toggle::OnEnable() {
    Selectable::OnEnable();
    ShowValue();
}
void Toggle::OnFieldsRead() { ShowValue(); }

Ref<Toggle> ToggleGroup::ActiveToggle() const {
    for (const Ref<Toggle>& toggle : toggles)
        if (toggle && toggle->IsOn()) return toggle;
    return nullptr;
}

}  // namespace engine
