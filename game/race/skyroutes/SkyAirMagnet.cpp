#include "game/race/skyroutes/SkyAirMagnet.h"

#include "engine/core/Log.h"
#include "game/race/skyroutes/FlyingRouteRules.h"

namespace flumeway {

FIELDS(SkyAirMagnet)

engine::Ref<SkyAirMagnet> SkyAirMagnet::TryCreate(const FlyingRouteRules& rules) {
    if (rules.airMagnetEnabled) NOT_BUILT_YET();
    return nullptr;
}

void SkyAirMagnet::Remove() { engine::Destroy(this); }

}  // namespace flumeway
