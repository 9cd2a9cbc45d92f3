/*
 * Names which of the race's settings are fields of the component.
 */
#include "game/race/flow/RaceManager.h"

namespace flumeway {

FIELDS(RaceManager, raceNumber, SceneLength, GenerateNewScene, ObstaclesEnabled, BoostersEnabled)

}  // namespace flumeway
