#include "game/presentation/camera/CameraFOVAdjustment.h"

#include "engine/input/Screen.h"
#include "game/presentation/camera/FovManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CameraFOVAdjustment, referenceAspectRatio, referenceFOV, minFOV, maxFOV)

void CameraFOVAdjustment::OnCreate() { cam = GetComponent<Camera>(); }

float CameraFOVAdjustment::TargetFOV() const {
    const float aspect = float(Screen::Width()) / float(Screen::Height());
    const bool isUsual = Abs(aspect - referenceAspectRatio) <= 0.05f;
    return (isUsual ? referenceFOV : aspect > referenceAspectRatio ? minFOV : maxFOV) * WideTubeFieldOfView();
}

void CameraFOVAdjustment::OnFrame() {
    if (IsFOVAdjustmentEnabled && cam) cam->fieldOfView = TargetFOV();
}

}  // namespace flumeway
