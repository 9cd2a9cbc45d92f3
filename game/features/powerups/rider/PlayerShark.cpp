#include "game/features/powerups/rider/PlayerShark.h"

#include "engine/core/Time.h"
#include "engine/picture/Animator.h"
#include "engine/space/Collider.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/effects/PowerUpSharkController.h"
#include "game/features/powerups/rider/SharkPassenger.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/GroundHit.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(PlayerShark, player, playerCollider, m_sharkVisuals, m_sharkVisualsPowerUp, m_sharkCharAnchor,
       m_sharkVisualsPowerUpAnimator, m_sharkV2FXObject)

Ref<PlayerShark> PlayerShark::Instance() {
    const Ref<PlayerController> player = PlayerController::Registered();
    return player ? player->GetComponent<PlayerShark>() : nullptr;
}

CharController& PlayerShark::Rider() const { return *player->characterController; }

Ref<SceneObject> PlayerShark::Humanoid() const {
    const Ref<HumanoidController> humanoid = Rider().charVisualController->humanoidController;
    return humanoid ? &humanoid->Owner() : nullptr;
}

void PlayerShark::OnCreate() {
    HideVisuals();
    colliderSize = playerCollider->Size();
}

void PlayerShark::OnFrame() {
    if (isSharkPowerUpExiting) KeepLeaving();
    if (!Rider().SharkModeEnabled() && !m_sharkVisuals->IsActive()) SharkPassenger::ShowAgain(Humanoid());
}

void PlayerShark::OnLateFrame() {
    if (passenger) SharkPassenger::Seat(*passenger, *m_sharkCharAnchor);
}

void PlayerShark::EnableSharkVisuals() {
    m_sharkVisuals->SetActive(true);
    TakeAboard();
}

void PlayerShark::TakeAboard() {
    const Ref<SceneObject> humanoid = Humanoid();
    if (!humanoid) return;
    if (!passenger) {
        passenger = &SharkPassenger::CopyOf(*humanoid, Rider().CharVisualContainer.Get());
        passenger->SetLocalScale(m_sharkCharAnchor->LocalScale());
        passenger->SetActive(true);
    }
    humanoid->SetActive(false);
}

bool PlayerShark::IsSharkPowerUpActive() const { return isSharkPowerUp && Rider().SharkModeEnabled(); }

void PlayerShark::SetSharkModeEnabled(bool value) {
    if (Rider().SharkModeEnabled() == value) return;
    Rider().SetSharkModeEnabled(value);
    Rider().RefreshFollowSpeed();
    Rider().charRigidController->SetNewVfxCharacterTrailSuppressed(value);  // the hands that they come from are hidden
}

void PlayerShark::ActivateSharkMode(bool isPowerUp) {
    isSharkPowerUp = isPowerUp;
    sharkPowerUpActivationTime = RaceDeterminism::Time();
    sharkPowerUpExtension = 0;
    if (std::exchange(isSharkPowerUpExiting, false)) HideVisuals();  // the one that dives away would stay below
    sharkRoutine.Stop();
    sharkRoutine = StartRoutine(SharkRoutine());
    if (isPowerUp && PowerUpsManager::IsGaugeActivationEnabled() && !Rider().IsOnTube() && TryDiveToTrack())
        StartSharkMode();
}

bool PlayerShark::TryDiveToTrack() {
    const float ahead = PowerUpsManager::Config().GaugeSharkAirFlightDistance;
    const float speed = PowerUpsManager::Config().GaugeSharkAirFlightSpeed;
    const float passed = Rider().pathFollower->FollowerDistancePassed;
    if (!PowerTiersRuntime::IsRaceActive())
        return Rider().TryStartAirRescueFlight(ahead, speed, CharController::AirRescueMaxSeconds, Ease::InOutSine,
                                               nullptr, passed);
    return Rider().TryStartAirRescueFlight(
        ahead, speed * PowerTierAirDive::SpeedMultiplier, PowerTierAirDive::MaxSeconds, PowerTierAirDive::FlightEase,
        [lands = player] { lands->OnAirDiveLanded(); }, passed);
}

Routine PlayerShark::SharkRoutine() {
    while (!Rider().IsOnTube()) co_await RaceDeterminism::NextStep();
    StartSharkMode();
    float duration = SHARK_MODE_DURATION;
    if (isSharkPowerUp) {
        if (Rider().boosterTrails) Rider().boosterTrails->SetActive(false);
        duration = PowerUpsManager::Instance()->GetSharkDuration();
        if (PowerUpsManager::IsGaugeActivationEnabled())
            duration = Max(0, duration - (RaceDeterminism::Time() - sharkPowerUpActivationTime));
    }

    // It drifts to the bottom of the slide.
    constexpr float BiteInterval = 0.25f;
    float smoothed = Rider().GetCurrentRotation(), nextBite = BiteInterval;
    for (float timer = 0; timer < duration + sharkPowerUpExtension; timer += RaceDeterminism::DeltaTime()) {
        if (timer >= nextBite) {
            nextBite += BiteInterval;
            BiteWhoIsBeside();
        }
        const float step = Time::FixedStep();
        const float roll = Rider().GetCurrentRotation();
        smoothed += (roll - smoothed) * Clamp01(step * player->ControlBringToCenterReaction);
        const float rate =
            Clamp(player->ControlBringToCenterSpeed * smoothed, -player->maxDeltaRot, player->maxDeltaRot);
        Rider().ControlCharacter(roll - rate * step, 0, 0);
        co_await RaceDeterminism::NextStep();
    }
    while (!Rider().IsOnTube() && GameManager::GameStarted()) co_await RaceDeterminism::NextStep();
    if (isSharkPowerUp) SharkPowerUpTimerEnded.Raise();
    StopSharkMode();
}

void PlayerShark::StartSharkMode() {
    constexpr float BiteReach = 10;
    player->killsWhileShark = 0;
    sharkModeStartTime = Time::Now();
    const float reach = BiteReach * (isSharkPowerUp ? SharkPowerUpSizeMultiplier : 1);
    playerCollider->SetSize(colliderSize * Vector3(reach, 1, reach));
    if (!isSharkPowerUp) TakeAboard();
    else if (const Ref<SceneObject> humanoid = Humanoid()) humanoid->SetActive(false);
    SetSharkModeEnabled(true);
    (isSharkPowerUp ? m_sharkVisualsPowerUp : m_sharkVisuals)->SetActive(true);
    if (isSharkPowerUp) Surface();
    player->DisableControl();
}

// It comes up below the rider and lifts him out of his ring.
void PlayerShark::Surface() {
    constexpr float Depth = 0.7f, Seconds = 0.25f;  // from deeper down, its tail fin would come up apart from its back
    const Ref<SceneObject> shark = m_sharkVisualsPowerUp;
    const auto place = [=](float height) { shark->SetLocalPosition(Vector3::Up() * height); };
    place(-Depth);
    Tween(-Depth, 0.0f, Seconds, place).Ease(Ease::OutBack).Link(shark).Start();
}

// Contacts count as they begin. Who was beside the shark as it came, or stayed there after its first bite, begins none.
void PlayerShark::BiteWhoIsBeside() {
    RacePhysics::OverlapCollider(*playerCollider, RacePhysics::LayersCollidingWith(playerCollider->Owner().Layer()),
                                 TriggerRule::Collide, beside);
    for (const Ref<Collider>& box : beside) {
        const Ref<CharRigidController> racer = box ? box->FindAbove<CharRigidController>() : nullptr;
        const Ref<CharController> rival = racer ? racer->charController : nullptr;
        if (!rival || rival->IsPlayer() || rival->IsOnClosedTube() ||
            rival->CharacterInteractionStatus() != CharInteractionStatus::Normal)
            continue;
        Rider().charRigidController->MeetRacer(racer->Owner());
    }
}

bool PlayerShark::ExtendSharkPowerUp(float seconds) {
    if (seconds <= 0 || !IsSharkPowerUpActive() || isSharkPowerUpExiting) return false;
    sharkPowerUpExtension += seconds;
    return true;
}

// The end.

bool PlayerShark::CanPlayExit() const {
    const Ref<Animator>& animator = m_sharkVisualsPowerUpAnimator;
    return animator && animator->IsActiveAndEnabled() && animator->HasController();
}

void PlayerShark::StopSharkMode() {
    constexpr float ExitBlendShare = 0.5f;
    if (!isSharkPowerUp || !GameManager::GameStarted() || !CanPlayExit()) return ResetSharkMode();
    if (std::exchange(isSharkPowerUpExiting, true)) return;  // both clocks of the power-up end it
    sharkRoutine.Stop();
    Animator& animator = *m_sharkVisualsPowerUpAnimator;
    animator.ResetTrigger("Bite");
    animator.CrossFade("Exit", ExitBlendShare * animator.CurrentState().length);
    const float seconds = animator.IsInTransition() ? animator.NextState().length : SHARK_POWER_UP_EXIT_MAX_DURATION;
    exitStart = RaceDeterminism::Time();
    exitSeconds = Min(seconds, SHARK_POWER_UP_EXIT_MAX_DURATION);
    sharkRoutine = StartRoutine(ExitRoutine());
    if (Rider().IsOnTube()) m_sharkV2FXObject->SetActive(true);
}

// The rider gets his hands back when the race's clock says so, not when a picture of the dive was the last.
Routine PlayerShark::ExitRoutine() {
    co_await RaceDeterminism::WaitSeconds(exitSeconds);
    if (Rider().IsOnTube()) RestartGroundHit(Rider().groundHitFx, Rider().IsOnWater());
    ResetSharkMode();
}

float PlayerShark::ExitShare() const { return Clamp01((RaceDeterminism::FrameTime() - exitStart) / exitSeconds); }

void PlayerShark::KeepLeaving() {
    constexpr float RetryBlendSeconds = 0.1f;
    if (!CanPlayExit()) return ResetSharkMode();
    Animator& animator = *m_sharkVisualsPowerUpAnimator;
    if (animator.CurrentState().Is("Exit") || animator.IsInTransition()) return;
    animator.ResetTrigger("Bite");  // a last one came between
    animator.CrossFade("Exit", RetryBlendSeconds);
}

void PlayerShark::HideVisuals() {
    if (passenger) Destroy(std::exchange(passenger, nullptr));
    if (CanPlayExit()) SharkPassenger::Surface(*m_sharkVisualsPowerUpAnimator);
    for (const Ref<SceneObject>& visual : {m_sharkVisuals, m_sharkVisualsPowerUp, m_sharkV2FXObject})
        if (visual) visual->SetActive(false);
}

void PlayerShark::ResetSharkMode() {
    sharkRoutine.Stop();
    SharkPassenger::ShowAgain(Humanoid());
    playerCollider->SetSize(colliderSize);
    HideVisuals();
    if (Rider().SharkModeEnabled() && !isSharkPowerUp)
        AnalyticsController::SharkModeFinished(float(sharkModeStartTime), player->killsWhileShark);
    SetSharkModeEnabled(false);
    isSharkPowerUp = isSharkPowerUpExiting = false;
    player->EnableControl();
    if (const Ref<PowerUpSharkController> controller = std::exchange(m_sharkPowerUpController, nullptr))
        controller->DisablePowerUp();
}

void PlayerShark::DisableSharkPowerUp() {
    if (isSharkPowerUp) ResetSharkMode();
}

}  // namespace flumeway
