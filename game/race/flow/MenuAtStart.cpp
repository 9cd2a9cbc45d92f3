/*
 * Opens the main menu once loading is over: on start it hooks itself to the boot loader's
 * game-loaded event, and without a registered loader nothing is hooked.
 */
#include "game/race/flow/MenuAtStart.h"

#include "game/foundation/ABTestLoader.h"
#include "game/meta/shop/MainMenuScreen.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

FIELDS(MenuAtStart)

void MenuAtStart::OnStart() {
    if (const engine::Ref<ABTestLoader> boot = ABTestLoader::Registered()) boot->OnGameLoaded.Add(this, &MenuAtStart::Open);
}
void MenuAtStart::Open() {
    NOT_BUILT_YET();
    if (const engine::Ref<UIManager> manager = UIManager::Instance()) manager->OpenScreenAsync<MainMenuScreen>();
}

}  // namespace flumeway
