#include "game/meta/cups/results/RestartButtonCaption.h"

#include "game/meta/cups/cups/CupManager.h"

namespace flumeway {

using namespace engine;

FIELDS(RestartButtonCaption, _label, _icon, _againIcon, _menuIcon)

void RestartButtonCaption::OnEnable() {
    const bool runsAgain = CupManager::IsAreasActive();
    _label->key = runsAgain ? "RETRY" : "MAIN_MENU";
    _label->Translate();
    _icon->SetSprite(runsAgain ? _againIcon : _menuIcon);
}

}  // namespace flumeway
