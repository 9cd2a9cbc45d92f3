// Opens the main menu when the game has loaded, until the race flow does.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class MenuAtStart : public engine::Component {
    COMPONENT_TYPE(MenuAtStart, engine::Component)

protected:
    void OnStart() override;

private:
    void Open();
};

}  // namespace flumeway
