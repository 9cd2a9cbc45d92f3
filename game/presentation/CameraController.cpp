#include "game/presentation/CameraController.h"

namespace flumeway {

FIELDS(CameraController, camera)

}  // namespace flumeway
