#include "game/foundation/StartGame.h"

#include "engine/core/Log.h"

namespace flumeway {

void StartGame() { NOT_BUILT_YET(); }

}  // namespace flumeway
