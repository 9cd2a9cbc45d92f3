#include "game/meta/shop/MainMenuScreen.h"

#include "game/race/flow/GameManager.h"
#include "game/race/flow/ShortRace.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(MainMenuScreen)
METHODS(MainMenuScreen, Callback_OnPlayButtonClicked)
FIELDS(NewMainMenuScreen)

void MainMenuScreen::OnCreate() {
    UIScreen::OnCreate();
    if (const Ref<ScreenManager> screens = ScreenManager::Instance()) screens->RegisterScreenInCache(Ref<MainMenuScreen>(this));
}

void MainMenuScreen::OnOpened() {
    UIScreen::OnOpened();
    GameManager::NotifyMainMenuScreenOpened();
}

void MainMenuScreen::Callback_OnPlayButtonClicked() {
    NOT_BUILT_YET();
    if (const Ref<ShortRace> race = ShortRace::Instance()) race->PressPlay();
    if (const Ref<UIManager> manager = UIManager::Instance()) manager->CloseCurrent(true);
}

}  // namespace flumeway
