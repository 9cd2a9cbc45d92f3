#include "game/race/track/TubeSceneController.h"

namespace flumeway {

FIELDS(TubeSceneController, isBooster, isBrake, isBraidStrand, followDirection, isFirstScene, isFinishScene, isLaneFinishEnd,
       isCutTube, isCutTubeEnd, isDownwardStartOrEnd, FIELD_AS(tubeType, "TubeType"))

}  // namespace flumeway
