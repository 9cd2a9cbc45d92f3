#include "game/race/skyroutes/TrackSkyRoutes.h"

#include "engine/core/Log.h"

namespace flumeway {

void TrackSkyRoutes::EnsureSkyRoutePlanningHooks() { NOT_BUILT_YET(); }
void TrackSkyRoutes::EnsureSkyRouteRaceDeliverySubscription() { NOT_BUILT_YET(); }
void TrackSkyRoutes::RemoveSkyRouteEventHooks() { NOT_BUILT_YET(); }
void TrackSkyRoutes::ClearSkyRoutes() { NOT_BUILT_YET(); }

}  // namespace flumeway
