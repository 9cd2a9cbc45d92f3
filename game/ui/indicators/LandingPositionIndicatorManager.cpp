/*
 * Marks the spot towards which the player's flight leads. Status events tell whether the rider is
 * out of the tube, the physics step turns the body's velocity into a predicted direction, and each
 * frame casts a ray that way and moves the mark to the hit. The flag playerOutOfTube gates both
 * steps, and the events in the list below clear it. Two time stamps hold the mark back just after
 * he leaves and after a miss.
 */
#include "game/ui/indicators/LandingPositionIndicatorManager.h"

#include "engine/core/Time.h"
#include "game/presentation/quality/RenderPipelineSwitch.h"
#include "game/presentation/quality/UrpProjector.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharacterBody.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

FIELDS(LandingPositionIndicatorManager, layerMaskToDetect, landingPositionIndicatorTransform,
       landingPositionIndicatorProjector, gravity, gravitationalAccelerationFactor, landingTrajectoryRayMaxDistance)

namespace {

EventBus::Event<>* const endings[] = {&EventBus::OnRaceStart, &EventBus::OnDie, &EventBus::OnFinishJumpStart,
                                      &EventBus::OnEnterPool};

}  // namespace

void LandingPositionIndicatorManager::OnStart() {
    EventBus::OnCharacterStatusChange.Add(this, &LandingPositionIndicatorManager::OnCharacterStatusChange);
    for (EventBus::Event<>* const ending : endings) ending->Add(this, &LandingPositionIndicatorManager::ForceDisable);
    landingPositionIndicatorTransform->SetActive(false);
    if (RenderPipelineSwitch::IsUrpActive() || RenderPipelineSwitch::Choice().UseUrp)
        UrpProjector::Attach(landingPositionIndicatorProjector);
}

void LandingPositionIndicatorManager::ForceDisable() {
    playerOutOfTube = false;
    landingPositionIndicatorTransform->SetActive(false);
}

void LandingPositionIndicatorManager::OnCharacterStatusChange(Ref<CharController> racer, CharacterStatus,
                                                              CharacterStatus now) {
    // The event comes for other racers too.
    if (racer != PlayerController::Rider()) return;
    const bool isOut = now != CharacterStatus::OnTube;
    // Only the change from tube to air sets the time; going from one airborne status to another
    // doesn't restart the wait.
    if (isOut && !playerOutOfTube) leftSlideAt = Time::Now();
    playerOutOfTube = isOut;
    landingPositionIndicatorTransform->SetActive(playerOutOfTube);
}

void LandingPositionIndicatorManager::OnPhysicsStep() {
    if (!playerOutOfTube) return landingPositionIndicatorTransform->SetActive(false);
    landingPositionVelocity = PlayerController::Rider()->charRigidController->Body().LinearVelocity();
    // Starts from the body's fresh velocity at each step, so the pull doesn't pile up. With the
    // defaults and a step of 0.02 seconds, y changes by -9.8 * 0.02 * 50 = -9.8.
    landingPositionVelocity.y += gravity * Time::Delta() * gravitationalAccelerationFactor;
}

void LandingPositionIndicatorManager::OnFrame() {
    constexpr float Clear = 0.2f;   // seconds; until then the ray meets the very wall that he leaves
    constexpr float Steady = 0.1f;  // or it would flash up as he lands
    if (!playerOutOfTube) return;
    RaceHit hit;
    const Vector3 from = PlayerController::Rider()->charRigidController->Owner().Position();
    // Only the direction counts; speed doesn't lengthen the ray.
    const bool isHit = RacePhysics::Raycast(from, landingPositionVelocity.Normalized(), hit,
                                            landingTrajectoryRayMaxDistance, layerMaskToDetect);
    const double now = Time::Now();
    // A miss hides the mark in the same frame. After one at 5.00 seconds, a hit at 5.05 stays
    // hidden and one at 5.20 may show.
    if (!isHit) missedAt = now;
    landingPositionIndicatorTransform->SetActive(now - leftSlideAt >= Clear && now - missedAt >= Steady);
    if (!isHit) return;
    // Moved even while hidden, so that it appears in the right place.
    landingPositionIndicatorTransform->SetPosition(hit.point);
    // Thrown straight down, it would be drawn out on a steep wall and cut off.
    landingPositionIndicatorTransform->SetRotation(Quaternion::FromTo(Vector3::Up(), hit.normal));
}

}  // namespace flumeway
