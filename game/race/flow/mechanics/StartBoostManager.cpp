#include "game/race/flow/mechanics/StartBoostManager.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/picture/ParticleSystem.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/GameInputManager.h"
#include "game/race/riders/PlayerController.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(StartBoostConfiguration, startBoostBuildUpFX, startBoostBurnOutFX, _newWaterStartBoostBuildUpPrefab,
       startBoostBuildUpPosition, maxShakeForce, shakeForceIncreaseRate, maxBoostDuration, startBoostBuildUpSFX,
       startBoostSFX, burnOutSFX, burnedOutText, startBoostText)
FIELDS(StartBoostManager, config)

const StartBoostRemoteConfiguration& StartBoostConfiguration::Remote() {
    return FeatureManager::Configuration().StartBoost.Config();
}

void StartBoostManager::OnStart() {
    SetEnabled(false);
    if (!FeatureManager::Configuration().StartBoost) return;
    EventBus::OnCountDownStart.Add(this, &StartBoostManager::OnCountDownStarted);
    EventBus::OnCountDownFinish.Add(this, &StartBoostManager::OnCountDownFinished);
}

void StartBoostManager::OnCountDownStarted() {
    SetEnabled(true);
    CancelStartBoost();
    ClearCharge();
    DestroyVFX();
    InitVFX();
    startInput = true;
}

void StartBoostManager::ClearCharge() {
    startInput = chargeStarted = shakingStarted = isHaptic = burnedOut = startBoostSucceed = false;
    startTime = 0;
    touchTime = boostDuration = 0;
}

// Effects.

StartBoostManager::Effect StartBoostManager::AddEffect(const StartBoostConfiguration::Template& effect) const {
    if (!effect) return nullptr;
    SceneObject& made = Copy(*effect, player.Get());
    made.SetLocalPosition(config->startBoostBuildUpPosition);
    return made.GetComponent<ParticleSystem>();
}

void StartBoostManager::InitVFX() {
    player = PlayerController::Instance()->characterController->CharVisualContainer;
    playerOriginalPosition = player->LocalPosition();
    burnOutVFX = AddEffect(config->startBoostBurnOutFX);
    startBoostBuildUpVFX = AddEffect(config->_newWaterStartBoostBuildUpPrefab);
    if (!startBoostBuildUpVFX) return;
    const SceneObject& buildUp = startBoostBuildUpVFX->Owner();
    const auto side = [&](int index) {
        return buildUp.ChildCount() > index ? buildUp.Child(index)->GetComponent<ParticleSystem>() : Effect();
    };
    startBoostBuildUpRightVFX = side(0);
    startBoostBuildUpLeftVFX = side(1);
}

void StartBoostManager::DestroyVFX() {
    for (const Effect& effect : {burnOutVFX, startBoostBuildUpVFX})
        if (effect) Destroy(&effect->Owner());
}

// The charge.

void StartBoostManager::OnFrame() {
    const Ref<GameInputManager> input = GameInputManager::Registered();
    if (!input) return;
    if (startInput && !burnedOut) {
        if (input->PointerDown) {
            startTime = Time::Now();
            chargeStarted = true;
        }
        if (chargeStarted && input->PointerHeld) {
            touchTime = boostDuration = float(Time::Now() - startTime);
            StartShakeWithIncreasingForce();
            ApplyShake();
        }
        if (input->PointerUp) CancelStartBoost();
    }
    if (!startInput && player && player->LocalPosition() != playerOriginalPosition &&
        !PlayerController::Instance()->isOnWave)
        ResetPlayerPosition();
}

void StartBoostManager::StartShakeWithIncreasingForce() {
    if (shakingStarted) return;
    shakingStarted = true;
    _currentShakeForce = 0;
    for (const Effect& effect : {startBoostBuildUpVFX, startBoostBuildUpRightVFX, startBoostBuildUpLeftVFX})
        if (effect) effect->Play();
    _burnOutHandle = After(StartBoostConfiguration::Remote().BurnOutValue, *this, [this] { BurnOut(); });
}

void StartBoostManager::ApplyShake() {
    constexpr float EmissionForForce = 80000, MaxEmission = 100, SizeForForce = 200;
    _currentShakeForce =
        Min(_currentShakeForce + config->shakeForceIncreaseRate * Time::Delta(), config->maxShakeForce);
    if (startBoostBuildUpVFX)
        startBoostBuildUpVFX->rateOverTime = Min(_currentShakeForce * EmissionForForce, MaxEmission);
    for (const Effect& effect : {startBoostBuildUpRightVFX, startBoostBuildUpLeftVFX})
        if (effect) effect->startSize = Random::Range(0.0f, _currentShakeForce * SizeForForce);
    if (touchTime >= StartBoostConfiguration::Remote().MinStartBoostValue && !std::exchange(isHaptic, true))
        HapticManager::Apply(HapticEvent::CardPackSuspense);
    player->SetLocalPosition(playerOriginalPosition + Random::InsideUnitSphere() * _currentShakeForce);
}

void StartBoostManager::ResetPlayerPosition() {
    shakingStarted = false;
    _burnOutHandle.Cancel();
    if (player) player->SetLocalPosition(playerOriginalPosition);
}

void StartBoostManager::CancelStartBoost() {
    ResetPlayerPosition();
    for (const Effect& effect : {startBoostBuildUpVFX, startBoostBuildUpRightVFX, startBoostBuildUpLeftVFX})
        if (effect) effect->Stop();
    boostDuration = touchTime = 0;
    chargeStarted = isHaptic = false;
    const Ref<GameManager> game = GameManager::Registered();
    if (game && game->_hapticManager) game->_hapticManager->StopContinuousHaptic();
}

void StartBoostManager::BurnOut() {
    CancelStartBoost();
    startInput = false;
    burnedOut = true;
    if (!burnOutVFX || !StartBoostConfiguration::Remote().UseBurnOutBrake) return;
    AudioLibrary::PlaySFX(config->burnOutSFX);
    burnOutVFX->Play();
}

// The start.

void StartBoostManager::OnCountDownFinished() {
    constexpr float RESET_DELAY = 0.25f, BURN_OUT_BRAKE_DELAY = 0.1f, BrakeFactor = 5;
    const StartBoostRemoteConfiguration& remote = StartBoostConfiguration::Remote();
    if (player) player->SetLocalPosition(playerOriginalPosition);
    if (chargeStarted && !burnedOut && touchTime >= remote.MinStartBoostValue) StartBoostSuccess();
    startInput = false;
    AnalyticsController::TrackStartBoost(startBoostSucceed);
    if (remote.UseBurnOutBrake && burnedOut) {
        const auto brake = [duration = remote.BrakeDuration] {
            PlayerController::Instance()->characterController->Brake(false, BrakeFactor, duration);
        };
        After(BURN_OUT_BRAKE_DELAY, *this, brake, TweenClock::Unscaled);
    }
    const auto reset = [this] {
        CancelStartBoost();
        ClearCharge();
        DestroyVFX();
        SetEnabled(false);
    };
    After(RESET_DELAY, *this, reset, TweenClock::Unscaled);
}

void StartBoostManager::StartBoostSuccess() {
    startInput = false;
    startBoostSucceed = true;
    AudioLibrary::PlaySFX(config->startBoostSFX);
    PlayerController::Instance()->characterController->Boost(nullptr, Min(boostDuration, config->maxBoostDuration),
                                                             true, true, false);
    CancelStartBoost();
}

}  // namespace flumeway
