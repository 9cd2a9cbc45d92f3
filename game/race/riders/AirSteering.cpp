#include "game/race/riders/AirSteering.h"

#include "engine/core/Time.h"
#include "engine/space/Physics.h"
#include "game/foundation/FeatureManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/PlayerInputSettings.h"

namespace flumeway {

using namespace engine;

void AirSteering::ControlInAir(float rot, float tilt) {
    constexpr float HybridLift = -0.015f;  // of the gravity, for this step
    const Ref<PlayerController> player = PlayerController::Registered();
    const float tiltSpeed = player && player->inputSettings ? player->inputSettings->characterTiltAnimationSpeed : 0;
    currentTilt = Lerp(currentTilt, tilt, tiltSpeed * Time::Delta());
    rider.charRigidController->AirControl(rot, currentTilt);
    if (!FeatureManager::IsOn(&FeatureConfiguration::HybridMeta)) return;
    CharacterBody& body = rider.charRigidController->Body();
    body.AddForce(Physics::Gravity() * (HybridLift * body.mass * body.mass), CharacterBody::Force);
}

// The glider.

void AirSteering::OpenGlider() {
    if (std::exchange(isGliderOpened, true)) return;
    if (const Ref<ScoreManager> score = ScoreManager::Registered()) score->GliderUsed();
    rider.charRigidController->GliderPhysics();
    rider.charVisualController->CharacterAnimationGlider();
}

void AirSteering::LeaveRide() {
    if (ridingStatus != CharRidingStatus::Riding) return;
    ridingStatus = CharRidingStatus::Normal;
    OpenGlider();
}

void AirSteering::RotateGlider(float xRot) {
    const Vector3 angles = rider.charRigidContainer->Euler();
    const float pitch = Clamp((angles.x > 180 ? angles.x - 360 : angles.x) + xRot, 0.0f, rider.maxGliderRotation);
    rider.charRigidContainer->SetEuler({pitch, angles.y, angles.z});
    if (pitch > 0 && pitch < rider.maxGliderRotation)
        rider.charRigidController->ChangeGlideControlGravity(pitch / rider.maxGliderRotation *
                                                             rider.maxGliderFallSpeed);
}

}  // namespace flumeway
