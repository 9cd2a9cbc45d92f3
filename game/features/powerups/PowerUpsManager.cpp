/*
 * Sets the manager up, then starts and ends the effects of a race. Most effects are controllers,
 * copied from their prefab at first use and kept for the next time, while ducks come from a list
 * of their own because several can fly at once. Freeze and shield also have timed flags, each
 * driven by a routine. Started controllers and ducks are gathered in EnabledPowerups, which
 * DisableAllPowerUps empties when the rider dies or the finish jump starts.
 */
#include "game/features/powerups/PowerUpsManager.h"

#include "engine/sound/AudioSource.h"
#include "game/features/powerups/effects/PowerUpMagnetController.h"
#include "game/features/powerups/effects/RocketController.h"
#include "game/features/powerups/effects/ShieldController.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpsManager, powerUpsV2Configuration, PowerupPrefab, PowerupSpawnTimerSeconds, PowerUpShowConf,
       powerUpAudioSource)

PowerUpsManager::PowerUpsManager()
    : PowerUpPickups(static_cast<PowerUpLevels&>(*this)), PowerUpUpgrades(static_cast<PowerUpLevels&>(*this)) {}

// A duplicate leaves before it touches the audio source or the race clock, so only one instance
// resets the draws.
void PowerUpsManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    SetMasterVolume(masterVolume);
    RaceDeterminism::RaceClockStarted().Add(this, &PowerUpsManager::ResetRaceDraws);
}

void PowerUpsManager::OnStart() {
    PrepareLevels();
    CountEarlierPurchases();
}

// The race's screen asks at the start of a race whether it has tiers: it must hear of that start after the manager.
void PowerUpsManager::OnEnable() {
    // Death and the finish jump end every enabled effect. Completing the game ends just the timed
    // flags and the landing subscription, which OnRaceStartGauge makes anew for each race.
    Listen(EventBus::OnDie, &PowerUpsManager::DisableAllPowerUps);
    Listen(EventBus::OnFinishJumpStart, &PowerUpsManager::DisableAllPowerUps);
    Listen(EventBus::OnRaceStart, &PowerUpsManager::OnRaceStartGauge);
    Listen(EventBus::OnGameCompleted, &PowerUpsManager::EndFreezeAndShield);
    Listen(EventBus::OnGameCompleted, &PowerUpsManager::UnsubscribePerfectLanding);
    Listen(EventBus::OnPlayerKill, &PowerUpsManager::OnPlayerKillGauge);
    Listen(EventBus::OnLongFly, &PowerUpsManager::OnLongFlyGauge);
}

void PowerUpsManager::SetMasterVolume(float value) {
    // The authored volume is read once, before the first change. Otherwise shares would multiply:
    // from 0.8, a share of 0.75 gives 0.6, and a later 0.5 must give 0.4, not 0.3.
    if (!internalVolume) internalVolume = powerUpAudioSource->Volume();
    masterVolume = value;
    powerUpAudioSource->SetVolume(*internalVolume * value);
}

Ref<SceneObject> PowerUpsManager::GetControllerPrefab(PowerUpType type) const {
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    return definition ? definition->controllerPrefab : nullptr;
}

// Returns the one controller of this type, active and listed for DisableAllPowerUps, or null where
// the type has no prefab.
Ref<Powerup> PowerUpsManager::GetOrCreateController(PowerUpType type) {
    Ref<Powerup>& controller = controllerInstances[type];
    if (!controller && HasPowerUpController(type))
        controller = Copy(*GetControllerPrefab(type), &Owner()).GetComponent<Powerup>();
    if (!controller) return nullptr;
    controller->Owner().SetActive(true);
    if (std::ranges::count(EnabledPowerups, controller) == 0) EnabledPowerups.push_back(controller);
    return controller;
}

void PowerUpsManager::StartPowerUp(PowerUpType type, CharController& owner) {
    if (const Ref<Powerup> controller = GetOrCreateController(type)) controller->Activate(owner);
}

// A duck is idle when its object is inactive. The list grows only when all are in flight, so it
// ends up as long as the largest number that flew together.
Ref<RocketController> PowerUpsManager::TakeIdleDuck() {
    for (const Ref<RocketController>& duck : ducks)
        if (!duck->Owner().IsActive()) return duck;
    return ducks.emplace_back(
        Copy(*GetControllerPrefab(PowerUpType::RubberDuck), &Owner()).GetComponent<RocketController>());
}

void PowerUpsManager::StartRocketPowerUp(CharController& shooter, Ref<BotController> target, int duckIndex) {
    const Ref<RocketController> duck = TakeIdleDuck();
    // Activation also marks the duck as taken: the next TakeIdleDuck would otherwise return the
    // same one.
    duck->Owner().SetActive(true);
    isRocketShot = true;
    EnabledPowerups.push_back(duck);
    // Ducks of one volley show up one after another. With a ShowingDelay of 0.2, index 2 waits
    // 0.4, and a negative index counts as 0.
    duck->SetTarget(shooter, target, duck->ShowingDelay * float(Max(duckIndex, 0)));
}

void PowerUpsManager::ShieldSpawn(CharController& rider) {
    HapticManager::Apply(HapticEvent::PlayerLanded);
    SoundEffect::Play_Shield();
    GetOrCreateController(PowerUpType::Giant)->GetComponent<ShieldController>()->SetTarget(rider);
}

void PowerUpsManager::EnableShield() {
    // The old timer must stop first, or its end would clear isShieldOn in the middle of the new
    // shield. The time thus counts from the latest call.
    shieldTimer.Stop();
    shieldTimer = StartRoutine(ShieldTimer());
}

Routine PowerUpsManager::ShieldTimer() {
    isShieldOn = true;
    co_await RaceDeterminism::WaitSeconds(GetGiantTime());
    CameraController::Instance()->SetPowerUpOffset(false);
    isShieldOn = false;
}

void PowerUpsManager::StartMagnetPowerUp(bool immediate) {
    GetOrCreateController(PowerUpType::Magnet)->GetComponent<PowerUpMagnetController>()->EnablePowerUp(immediate);
}

void PowerUpsManager::Freeze() {
    freezeTimer.Stop();
    freezeTimer = StartRoutine(FreezeTimer());
}

Routine PowerUpsManager::FreezeTimer() {
    isFreezed = true;
    SoundEffect::Play_Freeze();
    HapticManager::Apply(HapticEvent::PlayerLanded);
    co_await RaceDeterminism::WaitSeconds(GetFreezeTime());
    isFreezed = false;
}

void PowerUpsManager::ActivateRoulette(PowerUpType type, float seconds) {
    // Without a view there is no display whose end would release the power-up, and
    // isPowerupCollected would go on blocking the next one.
    if (const Ref<PowerUpView> view = PowerUpView::Registered()) view->SetPowerUpSprite(type, seconds);
    else ReleasePowerUp();  // nobody would
}

void PowerUpsManager::ReleasePowerUp() {
    isPowerupCollected = false;
    canSpawnPowerup = true;
}

bool PowerUpsManager::IsAnyControllerEffectActive() const {
    // Ducks are not in this map, so one in flight does not count here.
    return std::ranges::any_of(controllerInstances,
                               [](const auto& entry) { return entry.second && entry.second->IsEffectActive(); });
}

void PowerUpsManager::DisableAllPowerUps() {
    // The list is emptied before the loop, so an effect that reaches back into the manager while
    // ending cannot change what is being walked through.
    for (const Ref<Powerup>& effect : std::exchange(EnabledPowerups, {}))
        if (effect) effect->DisablePowerUp();
    EndFreezeAndShield();
}

void PowerUpsManager::EndFreezeAndShield() {
    freezeTimer.Stop();
    shieldTimer.Stop();
    // This has to read isShieldOn before it is cleared below. Stopping the timer skips the camera
    // reset at its end, so it is done here.
    if (const Ref<CameraController> camera = CameraController::Registered(); camera && isShieldOn)
        camera->SetPowerUpOffset(false);
    isFreezed = isShieldOn = false;
}

void PowerUpsManager::ResetPowerups() {
    EndFreezeAndShield();
    isRocketShot = isPowerupCollected = false;
}

}  // namespace flumeway
