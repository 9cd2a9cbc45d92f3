// A switch that its owner fills: a button, and one object for each state.
#pragma once

#include "engine/interface/Selectable.h"

namespace flumeway {

class SettingsToggle : public engine::Component {
    COMPONENT_TYPE(SettingsToggle, engine::Component)

public:
    engine::Ref<engine::Button> button;
    engine::Ref<engine::SceneObject> on, off;

    void Init(bool isOn, std::function<void()> toggleCallback);  // called after each press, when IsOn is the new state
    void Toggle();
    void Refresh();
    bool IsOn() const { return _isOn; }

protected:
    void OnStart() override;

private:
    bool _isOn = false;
    std::function<void()> _toggleCallback;
};

}  // namespace flumeway
