// The button that starts a race, wherever it stands.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class MainMenuPlayButton : public engine::Component {
    COMPONENT_TYPE(MainMenuPlayButton, engine::Component)

public:
    void Callback_OnPlayButtonClicked();
};

}  // namespace flumeway
