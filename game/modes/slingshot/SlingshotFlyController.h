// The looks of a flight from the slingshot: the faster it is, the more the rider points up and the air streams.
#pragma once

#include "engine/scene/Component.h"
#include "game/race/riders/EmissionRateController.h"
#include "game/race/riders/ISpeedProvider.h"

namespace flumeway {

class SlingshotFlyController : public engine::Component, public ISpeedProvider {
    COMPONENT_TYPE(SlingshotFlyController, engine::Component)

public:
    void SetEnabled(bool on);  // turns on in its own mode alone
    void ForceDisable();
    bool IsOn() const { return isEnabled; }

    float CurrentSpeed() const override { return tilt; }  // degrees
    float CurrentTiltRate() const;                        // 0 to 1

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    static bool IsSlingshotMode();
    void Disable() { SetEnabled(false); }
    void OnSlingshotPlay();
    void ShowCameraEffects(bool on) const;

    engine::Ref<engine::SceneObject> characterVisuals;
    bool enableCameraFov = false;
    float maxPitchAngle = 45;
    float visualRollSmoothSpeed = 10;

    bool isEnabled = false;
    float tilt = 0;
    EmissionRateController divingEmissionRateController;
    EmissionRateController glidingEmissionRateController;
};

}  // namespace flumeway
