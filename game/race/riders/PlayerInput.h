// A drag as a direction on the ground, measured from an origin that trails the finger; keys count too.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class PlayerInputSettings;

class PlayerInput : public engine::Component {
    COMPONENT_TYPE(PlayerInput, engine::Component)

public:
    engine::Ref<PlayerInputSettings> inputSettings;
    bool isInputEnabled = true;

    engine::Vector3 GetCurrentInput();  // x right, z forward; no longer than 1

protected:
    void OnLateFrame() override;  // draws the radii round the origin, where the settings ask for it

private:
    engine::Vector2 startInput;  // pixels
};

}  // namespace flumeway
