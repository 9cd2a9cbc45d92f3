#include "game/meta/shop/menu/MainMenuPlayButton.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "game/meta/shop/menu/MainMenuScreen.h"

namespace flumeway {

FIELDS(MainMenuPlayButton)
METHODS(MainMenuPlayButton, Callback_OnPlayButtonClicked)

static Static<double> answersFrom(0);  // unscaled seconds

void MainMenuPlayButton::LetQuickTapsPass() {
    constexpr double Seconds = 0.6;
    answersFrom = Time::UnscaledNow() + Seconds;
}

void MainMenuPlayButton::Callback_OnPlayButtonClicked() {
    if (Time::UnscaledNow() >= *answersFrom) MainMenuScreen::StartRace();
}

}  // namespace flumeway
