#include "game/meta/missions/SkinMissionsService.h"

#include "engine/core/Log.h"

namespace flumeway {

void SkinMissionsService::TryGrantMaxedSlingshotReachPoolSkinRewards() { NOT_BUILT_YET(); }

}  // namespace flumeway
