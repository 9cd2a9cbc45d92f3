/*
 * Names `reversed` as the one entry of this type's fields.
 */
#include "game/foundation/MainMenuEventButtonsReversed.h"

namespace flumeway {

FIELDS(MainMenuEventButtonsReversed, reversed)

}  // namespace flumeway
