// The button that starts a race, wherever it stands.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class MainMenuPlayButton : public engine::Component {
    COMPONENT_TYPE(MainMenuPlayButton, engine::Component)

public:
    // Who taps on through what covered the menu doesn't mean what comes under his finger.
    static void LetQuickTapsPass();

    void Callback_OnPlayButtonClicked();
};

}  // namespace flumeway
