// The hub between races.
#pragma once

#include "game/ui/views/UIView.h"

namespace flumeway {

class MainMenuScreen : public UIScreen {
    COMPONENT_TYPE(MainMenuScreen, UIScreen)

public:
    void Callback_OnPlayButtonClicked();

protected:
    void OnCreate() override;
    void OnOpened() override;
};

// With the player's figure in front; both share one place among the screens.
class NewMainMenuScreen : public MainMenuScreen {
    COMPONENT_TYPE(NewMainMenuScreen, MainMenuScreen)
};

}  // namespace flumeway
