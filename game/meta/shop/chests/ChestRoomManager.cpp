#include "game/meta/shop/chests/ChestRoomManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(ChestRoomManager)

void ChestRoomManager::CollectKey() { NOT_BUILT_YET(); }

}  // namespace flumeway
