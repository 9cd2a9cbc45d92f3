#include "game/services/AppRaterManager.h"

#include "engine/core/Log.h"

namespace flumeway {

bool AppRaterManager::WasAppRaterJustTriggered(int) {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
