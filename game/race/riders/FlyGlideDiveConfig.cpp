/*
 * Lists the tunable fields of a preset and of its asset.
 */
#include "game/race/riders/FlyGlideDiveConfig.h"

namespace flumeway {

FIELDS(FlyDiveConfigPreset, GlidingSpeed, GlidingGravity, DivingSpeed, DivingGravity)
FIELDS(FlyGlideDiveConfig, Presets)

}  // namespace flumeway
