// The camera's field of view at rest, chosen by the shape of the screen and kept while nothing animates it.
#pragma once

#include "engine/picture/Camera.h"

namespace flumeway {

class CameraFOVAdjustment : public engine::Component {
    COMPONENT_TYPE(CameraFOVAdjustment, engine::Component)

public:
    float referenceAspectRatio = 0.5625f;  // width over height
    float referenceFOV = 70, minFOV = 60, maxFOV = 75;

    float TargetFOV() const;
    void SetFOVAdjustmentEnabled(bool value) { IsFOVAdjustmentEnabled = value; }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    engine::Ref<engine::Camera> cam;
    bool IsFOVAdjustmentEnabled = true;
};

}  // namespace flumeway
