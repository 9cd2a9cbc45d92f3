#include "game/meta/shop/MainMenuScreen.h"

#include "game/race/flow/EventBus.h"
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

void MainMenuScreen::Callback_OnPlayButtonClicked() {
    NOT_BUILT_YET();
    EventBus::OnStartButton.Raise();
    if (const Ref<UIManager> manager = UIManager::Instance()) manager->CloseCurrent(true);
}

}  // namespace flumeway
