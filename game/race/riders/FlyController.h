// The player tilts the flying rider by a stick: forward dives, back glides. It hands the body two factors in each
// physics step and pitches the visible rider. Off on the slide.
#pragma once

#include "engine/scene/Component.h"
#include "game/race/riders/EmissionRateController.h"
#include "game/race/riders/ISpeedProvider.h"

namespace flumeway {

class CharRigidController;
class FlyGlideDiveConfig;

class FlyController : public engine::Component, public ISpeedProvider {
    COMPONENT_TYPE(FlyController, engine::Component)

public:
    engine::Ref<engine::SceneObject> characterVisuals;
    bool enableCameraFov = false;
    float maxPitchAngle = 45;  // degrees, as the next
    float visualMaxRollAngle = 45;
    float visualRollSmoothSpeed = 10;
    engine::Ref<FlyGlideDiveConfig> flyGlideConfig;  // tunings that the debug menu offers

    void SetEnabled(bool on);
    bool IsOn() const { return isOn; }
    void SetupRemoteConfig();
    void SetupConfig(float glidingSpeed, float divingSpeed, float glidingGravity, float divingGravity);
    float CurrentSpeed() const override { return pitch; }  // degrees, positive dives
    float CurrentTiltRate() const;                         // 0 to 1

protected:
    void OnCreate() override;
    void OnPhysicsStep() override;
    void OnLateFrame() override;

private:
    static bool FeatureIsActive();
    engine::Vector2 JoystickInput() const;
    void Disable() { SetEnabled(false); }
    void OnCountDownStart();
    void SetFxEmissionRate(float rate);

    struct Factors {
        float speed = 1, gravity = 0;
    };
    Factors gliding, diving;  // at full tilt

    EmissionRateController glidingParticles, divingParticles;  // of the camera
    bool isOn = false;
    float pitch = 0;
    engine::Ref<CharRigidController> charRigidController;
};

}  // namespace flumeway
