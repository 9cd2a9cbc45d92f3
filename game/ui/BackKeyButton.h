// Lets a phone's back key, or Escape, press the button on its object, as long as a finger could reach it.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class BackKeyButton : public engine::Component {
    COMPONENT_TYPE(BackKeyButton, engine::Component)

protected:
    void OnFrame() override;
};

}  // namespace flumeway
