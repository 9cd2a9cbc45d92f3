#include "game/ui/WorldwideLeaderboardScreen.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(WorldwideLeaderboardScreen)

void WorldwideLeaderboardScreen::SetPlayerScore(int, int) { NOT_BUILT_YET(); }

}  // namespace flumeway
