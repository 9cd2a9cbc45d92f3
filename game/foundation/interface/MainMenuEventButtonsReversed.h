// Mirrors a row of event buttons from top to bottom, while each button stays upright.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class MainMenuEventButtonsReversed : public engine::Component {
    COMPONENT_TYPE(MainMenuEventButtonsReversed, engine::Component)

public:
    engine::Vector3 reversed{1, -1, 1};

protected:
    void OnCreate() override {
        Owner().SetLocalScale(reversed);
        for (engine::SceneObject* const child : Owner().Children()) child->SetLocalScale(reversed);
    }
};

}  // namespace flumeway
