#include "game/meta/cups/CupRouletteManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(CupRouletteManager)

bool CupRouletteManager::WasCurrentCupFailedOrLeft() const {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
