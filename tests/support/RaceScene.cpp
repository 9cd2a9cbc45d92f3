/*
 * Gives the four test components their field lists, which are empty.
 */
#include "tests/support/RaceScene.h"

namespace flumeway {

FIELDS(TellingBody)
FIELDS(TestBot)
FIELDS(TestPlayer)
FIELDS(TestRoute)

}  // namespace flumeway
