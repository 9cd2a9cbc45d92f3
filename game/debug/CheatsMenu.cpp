#include "game/debug/CheatsMenu.h"

#include "engine/core/Log.h"

namespace flumeway {

bool CheatsMenu::HideNormalRaceDeathUi() {
    NOT_BUILT_YET();
    return false;
}
bool CheatsMenu::AvoidBotsAccidentalJumps() {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
