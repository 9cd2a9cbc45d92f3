#include "game/meta/shop/transports/TransportLocationData.h"

namespace flumeway {

using namespace engine;

FIELDS(TransportLocationInfo, _position, _rotation, _scale)
FIELDS(TransportLocationData, playerHumanoidElevation, playerIngameBouyHumonoid, playerIngameGliderHumonoid)

}  // namespace flumeway
