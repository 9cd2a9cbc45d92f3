/*
 * Gives both asset types their field tables; a new member must be added here too.
 */
#include "game/foundation/data/DesignerAssets.h"

namespace flumeway {

FIELDS(CameraSetting, CameraXSmoothness, MaxSldeDistance, LookAtSmoothness, CameraSpeedSmoothness,
       CameraCenteringDuration, LookDistance, CameraOnTubeOffset, FlyingCameraOffset)
FIELDS(FlagPool, flags)

}  // namespace flumeway
