/*
 * Defines the field tables for a world's settings and for the asset that lists the worlds.
 */
#include "game/meta/cups/worlds/WorldConfiguration.h"

namespace flumeway {

FIELDS(WorldSettings, _id, _imageAddress, _rouletteImageAddress, _skyboxAddress, _startSceneAddress,
       _finishSceneAddress, _slingshotOverrideFinishSceneAddress, _decorAddress)
FIELDS(WorldConfiguration, _worldSettings)

}  // namespace flumeway
