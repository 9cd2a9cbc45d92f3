#include "game/meta/cups/CupRouletteManager.h"

namespace flumeway {

FIELDS(CupRouletteManager)

}  // namespace flumeway
