#include "game/presentation/camera/CameraFOVAdjustment.h"

#include "engine/input/Screen.h"
#include "game/presentation/camera/FovManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CameraFOVAdjustment, referenceAspectRatio, referenceFOV, minFOV, maxFOV)

void CameraFOVAdjustment::OnCreate() {
    cam = GetComponent<Camera>();
    targetFOV = referenceFOV;
    const float aspect = float(Screen::Width()) / float(Screen::Height());
    if (Abs(aspect - referenceAspectRatio) > 0.05f) targetFOV = aspect > referenceAspectRatio ? minFOV : maxFOV;
    targetFOV *= WideTubeFieldOfView();
}

void CameraFOVAdjustment::OnFrame() {
    if (IsFOVAdjustmentEnabled && cam) cam->fieldOfView = targetFOV;
}

}  // namespace flumeway
