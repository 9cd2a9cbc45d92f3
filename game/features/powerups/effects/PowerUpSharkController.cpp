/*
 * Runs the shark ride from its announcement to the rider's hop off. Run shows the roulette, waits
 * for the effect's moment, and calls StartRide, which makes the passenger copy if there is none
 * and turns PlayerShark on. From then on OnLateFrame poses the copy every frame.
 * _isSharkIntroWaiting is set only during the wait, so that whatever ends the power-up then also
 * cancels the announcement.
 */
#include "game/features/powerups/effects/PowerUpSharkController.h"

#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/features/powerups/rider/PlayerShark.h"
#include "game/features/powerups/rider/SharkPassenger.h"
#include "game/meta/shop/transports/TransportView.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpSharkController)

void PowerUpSharkController::OnCreate() { EventBus::OnRaceStart.Add(this, &PowerUpSharkController::ClearCharCopy); }

void PowerUpSharkController::OnDestroy() {
    if (_isSharkIntroWaiting) CancelSharkIntro();
}

bool PowerUpSharkController::IsOnRaceTrack() {
    const Ref<CharController> rider = PlayerController::Rider();
    // Without a rider this is true, so a wait on it cannot hang for want of one.
    return !rider || (rider->IsOnTube() && rider->GetCurrentTubeType() != TubeType::Cut);
}

void PowerUpSharkController::EnablePowerUp() {
    _powerUpRoutine.Stop();
    isDisabled = false;
    _powerUpRoutine = StartRoutine(Run());
}

Routine PowerUpSharkController::Run() {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Instance();
    const Ref<PowerTiersRuntime> tiers = PowerTiersRuntime::Instance();
    const Ref<PowerUpView> view = PowerUpView::Registered();
    powers->ActivateRoulette(PowerUpType::Shark, powers->GetSharkDuration());
    const float delay = PowerUpView::EffectDelay();
    // The local copy stays true after the member is cleared below, and decides whether the view
    // hears that the intro is done.
    const bool hasIntro = _isSharkIntroWaiting = view && view->IsSharkIntroPending();
    if (hasIntro && RaceDeterminism::IsActive()) {
        // With tiers the wait counts from the trigger, not from the start of this routine. With a
        // trigger at 12 s and a delay of 1.5 s the ride begins at 13.5 s, even if the routine
        // began at 12.2 s.
        const float from = PowerTiersRuntime::IsRaceActive() ? tiers->SharkTriggerTime() : RaceDeterminism::Time();
        co_await RaceDeterminism::WaitUntilTime(from + delay);
    } else {
        co_await RaceDeterminism::WaitSeconds(delay);
    }
    if (PowerTiersRuntime::IsSharkUpgradesRace())
        while (GameManager::GameStarted() && !IsOnRaceTrack()) co_await RaceDeterminism::NextStep();
    // The waiting flag is still set here, so DisablePowerUp also cancels the intro.
    if (!GameManager::GameStarted()) co_return DisablePowerUp();

    _isSharkIntroWaiting = false;
    StartRide();
    if (hasIntro && view) view->OnSharkIntroDone();
    // With tiers the routine is over here, and the duration below is not used.
    if (PowerTiersRuntime::IsRaceActive()) co_return tiers->OnSharkStarted();
    co_await RaceDeterminism::WaitSeconds(powers->GetSharkDuration());
    while (GameManager::GameStarted() && !PlayerController::Rider()->IsOnTube()) co_await RaceDeterminism::NextStep();
    // Only the shark mode is stopped, not this power-up: OnLateFrame still has to pose the copy
    // while the shark exits.
    PlayerShark::Instance()->StopSharkMode();
}

void PowerUpSharkController::StartRide() {
    PlayerShark& shark = *PlayerShark::Instance();
    const CharController& rider = *PlayerController::Rider();
    // The copy is kept from ride to ride until a race start destroys it. The ring is copied only
    // along with it, and stays null for a rider without a buoy, so its users must check.
    if (!charCopy) {
        charCopy = &SharkPassenger::CopyOf(rider.charVisualController->humanoidController->Owner(),
                                           rider.CharVisualContainer.Get());
        const Ref<TransportView> transports = TransportView::Of(rider);
        if (transports && transports->currentBuoy)
            ring = &SharkPassenger::CopyOfRing(transports->currentBuoy->Owner(), *charCopy);
    }
    charCopy->SetLocalScale(shark.m_sharkCharAnchor->LocalScale());
    shark.ActivateSharkMode(true);
    shark.m_sharkPowerUpController = this;
}

void PowerUpSharkController::OnLateFrame() {
    if (!charCopy) return;
    const PlayerShark& shark = *PlayerShark::Instance();
    const CharController& rider = *PlayerController::Rider();
    const bool isCarried = rider.IsOnTube() || rider.IsAirRescueFlightActive() || rider.IsGuidedJumpActive();
    charCopy->SetActive(isCarried && shark.IsSharkPowerUpActive());
    // This returns before Seat, so that seat keeps the last pose on the shark and the hop has a
    // fixed place to begin.
    if (shark.IsExiting()) return SharkPassenger::HopOff(*charCopy, ring, seat, shark.ExitShare());
    SharkPassenger::Seat(*charCopy, *shark.m_sharkCharAnchor);
    seat = {charCopy->LocalPosition(), charCopy->LocalRotation()};
    if (ring) ring->SetActive(false);
}

void PowerUpSharkController::CancelSharkIntro() {
    // Cleared first, so that a DisablePowerUp reached from the calls below would not cancel a
    // second time. The view and the tiers may both be absent, as this also runs on destruction.
    _isSharkIntroWaiting = false;
    if (const Ref<PowerUpView> view = PowerUpView::Registered()) view->CancelSharkIntro();
    if (const Ref<PowerTiersRuntime> tiers = PowerTiersRuntime::Registered()) tiers->OnSharkCancelled();
}

void PowerUpSharkController::DisablePowerUp() {
    if (_isSharkIntroWaiting) CancelSharkIntro();
    _powerUpRoutine.Stop();
    if (!TryDisable()) return;
    if (charCopy) charCopy->SetActive(false);
    Owner().SetActive(false);
}

}  // namespace flumeway
