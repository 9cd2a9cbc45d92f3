#include "game/foundation/interface/MainMenuEventButtonsReversed.h"

namespace flumeway {

FIELDS(MainMenuEventButtonsReversed, reversed)

}  // namespace flumeway
