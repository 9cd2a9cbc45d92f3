/*
 * Carries the rider on a wave for a set time. Run waits for the announcement and for the rider to
 * be on a tube, then StartWave takes the steering, boosts the speed and lifts the body, while
 * OnLateFrame keeps the water under it. DisablePowerUp gives the steering back and lowers both.
 * The object stays active until the water has sunk, when OnOffsetWaveComplete switches it off.
 */
#include "game/features/powerups/effects/PowerUpWaveController.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpWaveController, waveVisualPrefab, accelerationCurve, maxAcceleration)

void PowerUpWaveController::EnablePowerUp() {
    _powerUpRoutine.Stop();
    _offsetMotions.Complete();  // the last wave may still sink, which switches this object off
    Owner().SetActive(true);
    // Until StartWave sets _isWaveStarted again, DisablePowerUp knows that there is no steering to
    // return and nothing to lower.
    isDisabled = _isWaveStarted = false;
    _powerUpRoutine = StartRoutine(Run());
}

Routine PowerUpWaveController::Run() {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Instance();
    const Ref<CharController> rider = PlayerController::Rider();
    powers->ActivateRoulette(PowerUpType::Wave, powers->GetWaveDuration());
    co_await RaceDeterminism::WaitSeconds(PowerUpView::EffectDelay());
    // With gauge activation the wave can be started in mid-air; the rescue flight is tried then,
    // before the wait for a tube.
    if (PowerUpsManager::IsGaugeActivationEnabled() && !rider->IsOnTube())
        rider->TryStartAirRescueFlight(PowerUpsManager::Config().GaugeSharkAirFlightDistance,
                                       PowerUpsManager::Config().GaugeSharkAirFlightSpeed);
    // The wave's time counts from here, not from the landing. With a duration of 8 s and a landing
    // 1.5 s later, the wait after StartWave is 6.5 s.
    const float due = RaceDeterminism::Time();
    while (!rider->IsOnTube()) co_await RaceDeterminism::NextStep();
    StartWave(powers->GetWaveDuration());
    // The time in the air is lost.
    co_await RaceDeterminism::WaitSeconds(powers->GetWaveDuration() - (RaceDeterminism::Time() - due));
    DisablePowerUp();
}

void PowerUpWaveController::StartWave(float seconds) {
    PlayerController& player = *PlayerController::Instance();
    _isWaveStarted = player.isOnWave = true;
    player.DisableControl();
    player.characterController->WavePowerUpBoost(accelerationCurve, seconds, maxAcceleration);
    playerVisualContainer = player.characterController->CharVisualContainer;
    // Below the body, so that it is drawn as evenly as the rider.
    if (!waveVisualObject) waveVisualObject = &Copy(*waveVisualPrefab, playerVisualContainer->Parent().Get());
    waveVisualObject->SetLocalScale(Vector3::One());
    // The last ending sank this child by WaveHeightOffset, so a reused wave has to take its height
    // from the prefab again.
    waveVisualObject->Child(0)->SetLocalPosition(waveVisualPrefab->Child(0)->LocalPosition());
    waveVisualObject->SetActive(true);
    // Read before the lift, because DisablePowerUp lowers the body to this height. From a rest at
    // 0.2 it rises to 1.9.
    _charRestHeight = playerVisualContainer->LocalPosition().y;
    _offsetMotions.Track(MoveToHeight(playerVisualContainer, _charRestHeight + CharHeightOffset, HeightAnimInDuration)
                             .Clock(TweenClock::Physics)  // magnets reach from there
                             .Start());
}

Tween PowerUpWaveController::MoveToHeight(Ref<SceneObject> object, float height, float seconds) {
    const auto place = [=](float y) {
        // x and z are read anew at each call, so the tween changes the height alone and leaves
        // sideways moves to others.
        object->SetLocalPosition({object->LocalPosition().x, y, object->LocalPosition().z});
    };
    return Tween(object->LocalPosition().y, height, seconds, place).Ease(Ease::OutBounce).Link(object);
}

void PowerUpWaveController::OnLateFrame() {
    if (!waveVisualObject || !waveVisualObject->IsActive()) return;
    constexpr float GoneAfter = 0.25f;  // seconds in the air, where no water carries anybody
    // The water shrinks in the air and grows back on a tube at the same rate. A frame of 0.05 s
    // changes the size by 0.2, so it is gone after five.
    const float size = MoveTowards(waveVisualObject->LocalScale().x, PlayerController::Rider()->IsOnTube() ? 1 : 0,
                                   Time::Delta() / GoneAfter);
    waveVisualObject->SetLocalScale(Vector3::One() * size);
    // Only the yaw is taken over, so the water stays level when the rider tilts.
    waveVisualObject->SetPlace(playerVisualContainer->Position(), YawOnly(playerVisualContainer->Rotation()));
}

void PowerUpWaveController::DisablePowerUp() {
    _powerUpRoutine.Stop();
    if (!TryDisable()) return;
    PlayerController& player = *PlayerController::Instance();
    player.isOnWave = false;
    // Ended before the wave began: steering and heights are untouched, so the object can go at
    // once.
    if (!std::exchange(_isWaveStarted, false)) return OnOffsetWaveComplete();
    player.EnableControl();
    // A rise still under way would pull against the descent that follows.
    _offsetMotions.Kill();
    // A dead rider's body is left at its height; the water sinks all the same.
    if (player.characterController->CharacterAlive())
        _offsetMotions.Track(MoveToHeight(playerVisualContainer, _charRestHeight, HeightAnimOutDuration)
                                 .Clock(TweenClock::Physics)
                                 .Start());
    // The child sinks rather than the whole, because OnLateFrame goes on placing the parent at the
    // rider.
    const Ref<SceneObject> wave = waveVisualObject->Child(0);
    _offsetMotions.Track(MoveToHeight(wave, wave->LocalPosition().y - WaveHeightOffset, HeightAnimOutDuration)
                             .OnComplete([self = Ref(this)] {
                                 // The tween is linked to the water and not to this component,
                                 // which may be gone by then.
                                 if (self) self->OnOffsetWaveComplete();
                             })
                             .Start());
}

void PowerUpWaveController::OnOffsetWaveComplete() {
    if (waveVisualObject) waveVisualObject->SetActive(false);
    Owner().SetActive(false);
}

}  // namespace flumeway
