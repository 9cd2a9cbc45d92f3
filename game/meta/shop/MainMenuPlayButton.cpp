#include "game/meta/shop/MainMenuPlayButton.h"

#include "game/meta/shop/MainMenuScreen.h"

namespace flumeway {

FIELDS(MainMenuPlayButton)
METHODS(MainMenuPlayButton, Callback_OnPlayButtonClicked)

void MainMenuPlayButton::Callback_OnPlayButtonClicked() { MainMenuScreen::StartRace(); }

}  // namespace flumeway
