#include "game/race/skyroutes/FlyingRouteRules.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(FlyingRouteRules)

void FlyingRouteRules::StartLoad() { NOT_BUILT_YET(); }

}  // namespace flumeway
