#include "game/meta/shop/menu/MainMenuPlayButton.h"

#include "game/meta/shop/menu/MainMenuScreen.h"

namespace flumeway {

FIELDS(MainMenuPlayButton)
METHODS(MainMenuPlayButton, Callback_OnPlayButtonClicked)

void MainMenuPlayButton::Callback_OnPlayButtonClicked() { MainMenuScreen::StartRace(); }

}  // namespace flumeway
