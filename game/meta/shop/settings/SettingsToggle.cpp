#include "game/meta/shop/settings/SettingsToggle.h"

namespace flumeway {

FIELDS(SettingsToggle, button, on, off)

void SettingsToggle::OnStart() {
    if (button) button->Clicked.Add(this, &SettingsToggle::Toggle);
}

void SettingsToggle::Init(bool isOn, std::function<void()> toggleCallback) {
    _isOn = isOn;
    _toggleCallback = std::move(toggleCallback);
    Refresh();
}

void SettingsToggle::Toggle() {
    _isOn = !_isOn;
    if (_toggleCallback) _toggleCallback();
    Refresh();
}

void SettingsToggle::Refresh() {
    if (on) on->SetActive(_isOn);
    if (off) off->SetActive(!_isOn);
}

}  // namespace flumeway
