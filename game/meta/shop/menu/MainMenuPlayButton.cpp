#include "game/meta/shop/menu/MainMenuPlayButton.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "game/meta/shop/menu/MainMenuScreen.h"

namespace flumeway {

using namespace engine;

FIELDS(MainMenuPlayButton)
METHODS(MainMenuPlayButton, Callback_OnPlayButtonClicked)

static Static<double> answersFrom(0);  // unscaled seconds

void MainMenuPlayButton::LetQuickTapsPass() {
    constexpr double Seconds = 0.9;  // with the fading of what covered it
    answersFrom = Time::UnscaledNow() + Seconds;
}

void MainMenuPlayButton::Callback_OnPlayButtonClicked() {
    constexpr double BetweenQuickTaps = 0.4;
    const double now = Time::UnscaledNow();
    if (now >= *answersFrom) MainMenuScreen::StartRace();
    else answersFrom = Max(*answersFrom, now + BetweenQuickTaps);
}

}  // namespace flumeway
