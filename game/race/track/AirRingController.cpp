#include "game/race/track/AirRingController.h"

namespace flumeway {

FIELDS(AirRingController, boostAmount)

}  // namespace flumeway
