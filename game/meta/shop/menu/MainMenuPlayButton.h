// The button that starts a race, wherever it stands.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class MainMenuPlayButton : public engine::Component {
    COMPONENT_TYPE(MainMenuPlayButton, engine::Component)

public:
    static void
    LetQuickTapsPass();  // who taps on through what covered the menu doesn't mean what comes under his finger

    void Callback_OnPlayButtonClicked();
};

}  // namespace flumeway
