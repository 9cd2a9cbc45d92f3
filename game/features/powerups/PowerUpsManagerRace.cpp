// Pickups, the draw of a type, and the start and end of effects.
#include "game/features/powerups/PowerUpsManager.h"

#include "game/foundation/motion/WaitForSecondsCache.h"
#include "game/features/powerups/upgrades/PowerUpWidget.h"
#include "engine/core/Random.h"
#include "engine/data/Preferences.h"
#include "game/features/powerups/PowerupController.h"
#include "game/features/powerups/effects/PowerUpMagnetController.h"
#include "game/features/powerups/effects/RocketController.h"
#include "game/features/powerups/effects/ShieldController.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/foundation/GameObjectPool.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/riders/CharController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/CollectableSpawnManager.h"

namespace flumeway {

using namespace engine;

// Fills the pool ahead of time. SpawnPooledPowerup asks with the same prefab and count, so it also
// works if this was never called.
void PowerUpsManager::PrewarmPowerupPool() { GameObjectPool::GetOrCreatePool(PowerupPrefab, PowerupPoolPrewarm); }

PowerupController& PowerUpsManager::SpawnPooledPowerup(SceneObject& parent) {
    return *GameObjectPool::GetOrCreatePool(PowerupPrefab, PowerupPoolPrewarm)
                ->Pop({}, {}, &parent)
                ->GetComponent<PowerupController>();
}

// Runs until its routine is stopped. Each round waits a newly drawn time between x and y.
Routine PowerUpsManager::SpawnPowerUps(Ref<SceneObject> parent) {
    for (;;) {
        co_await WaitForSecondsCache::GetRandom(PowerupSpawnTimerSeconds.x, PowerupSpawnTimerSeconds.y);
        // Asked again each round, so pickups begin once something is unlocked. Skipping leads back
        // to the wait, not into a busy loop.
        if (GetUnlockedPowerUps().empty()) continue;
        PowerupController& pickup = SpawnPooledPowerup(*parent);
        pickup.Init();
        // CleanPowerUps and the distance queries know a pickup only through this list.
        allPowerups.push_back(&pickup);
    }
}

void PowerUpsManager::SpawnStaticPowerups() {
    // The rows come from the configuration. With the defaults, 4 steps are spread between 25 and
    // 85 percent of the track.
    const StaticPowerUpSettings& rows = powerUpsV2Configuration->staticPowerUpSettings;
    CollectableSpawnManager::Instance()->SpawnCollectablesEvenly(
        CollectableType::PowerUps, rows.startPercentage, rows.endPercentage, rows.numSteps, rows.numTailedCoins);
}

void PowerUpsManager::CleanPowerUps() {
    while (!allPowerups.empty()) {
        // Each pickup leaves the list before it goes back to its pool, so the list never holds one
        // that is already returned. Entries whose pickup no longer exists are just dropped.
        const Ref<PowerupController> last = allPowerups.back();
        allPowerups.pop_back();
        if (last) last->ReturnToPool();
    }
}

// Looks at all pickups, since the latest need not lie furthest. With positions 300 and then 200
// this gives 300, while LastPowerupDistance gives 200. Both give 0 for an empty list.
float PowerUpsManager::FurthestPowerupDistance() const {
    float furthest = 0;
    for (const Ref<PowerupController>& pickup : allPowerups)
        if (pickup) furthest = Max(furthest, pickup->splinePos());
    return furthest;
}

float PowerUpsManager::LastPowerupDistance() const {
    return !allPowerups.empty() && allPowerups.back() ? allPowerups.back()->splinePos() : 0;
}

// Which one it is.

bool PowerUpsManager::HasForcedFtueSharkPowerUp() { return Preferences::GetInt(FtueForcedSharkPowerUpKey) == 1; }
// From here on ShouldForceFtueShark is false, in later sessions too once the preferences are
// saved.
void PowerUpsManager::MarkFtueForcedSharkPowerUp() { Preferences::SetInt(FtueForcedSharkPowerUpKey, 1); }

bool PowerUpsManager::ShouldForceFtueShark() {
    return !HasForcedFtueSharkPowerUp() && FtueRaceHelper::IsFtueCupRaceWithinFirstThreeRaces();
}

// The first pickup in one of the early cup races is a shark, whether or not the player has
// unlocked it. It is marked before it is returned, so it happens once, and it takes no draw from
// the race's stream.
PowerUpType PowerUpsManager::GetPowerUpOnCollection() {
    if (!ShouldForceFtueShark()) return GetRandomPowerUpV2(RaceDeterminism::PowerUpStream);
    MarkFtueForcedSharkPowerUp();
    return PowerUpType::Shark;
}

// Avoids the same index twice in a row by moving on to the next, wrapping at the end. With three
// types, a repeated 1 becomes 2 and a repeated 2 becomes 0. A single type does repeat. The list
// must not be empty, because its size is the divisor.
PowerUpType PowerUpsManager::DrawAnother(const Types& types, int drawn, int& previous) {
    previous = drawn == previous ? (drawn + 1) % int(types.size()) : drawn;
    return types[size_t(previous)];
}

// A negative stream draws from the general generator, any other from that stream of the race.
// Pickups and the gauge share one remembered index, so neither repeats what the other just drew
// while the unlocked list stays the same.
PowerUpType PowerUpsManager::GetRandomPowerUpV2(int raceStream) {
    const Types types = GetUnlockedPowerUps();
    if (types.empty()) return PowerUpType::None;
    const int count = int(types.size());
    return DrawAnother(types, raceStream < 0 ? Random::Range(0, count) : RaceDeterminism::Range(raceStream, 0, count),
                       previousRandomUnlockedPowerUpIndex);
}

PowerUpType PowerUpsManager::GetPowerUp() {
    Types types;
    // Chooses among the types of the older page. One without a widget counts as available; one
    // with a widget must have an unlocked ladder. The remembered index is separate from that of
    // GetRandomPowerUpV2, as the two lists differ.
    for (const PowerUpStruc& shown : PowerUpShowConf)
        if (const Ref<PowerUpWidget> widget = GetPowerUpWidget(shown.PowerUp); !widget || !widget->Ladder().IsLocked())
            types.push_back(shown.PowerUp);
    return types.empty() ? PowerUpType::None
                         : DrawAnother(types, Random::Range(0, int(types.size())), lastPowerUpIndex);
}

// Effects.

Ref<SceneObject> PowerUpsManager::GetControllerPrefab(PowerUpType type) const {
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    return definition ? definition->controllerPrefab : nullptr;
}

Ref<Powerup> PowerUpsManager::GetOrCreateController(PowerUpType type) {
    // This is a reference into the map, so the copy made below is stored for later calls. A type
    // without a prefab leaves an empty entry behind, which is why IsAnyControllerEffectActive
    // tests each one.
    Ref<Powerup>& controller = controllerInstances[type];
    if (!controller && HasPowerUpController(type))
        controller = Copy(*GetControllerPrefab(type), &Owner()).GetComponent<Powerup>();
    if (!controller) return nullptr;
    controller->Owner().SetActive(true);
    // Listed once however often it is started, so DisableAllPowerUps ends it once.
    if (std::ranges::count(EnabledPowerups, controller) == 0) EnabledPowerups.push_back(controller);
    return controller;
}

void PowerUpsManager::StartPowerUp(PowerUpType type, CharController& owner) {
    // Types without a controller are passed over silently.
    if (const Ref<Powerup> controller = GetOrCreateController(type)) controller->Activate(owner);
}

Ref<RocketController> PowerUpsManager::TakeIdleDuck() {
    for (const Ref<RocketController>& duck : ducks)
        if (!duck->Owner().IsActive()) return duck;
    return ducks.emplace_back(
        Copy(*GetControllerPrefab(PowerUpType::RubberDuck), &Owner()).GetComponent<RocketController>());
}

void PowerUpsManager::StartRocketPowerUp(CharController& shooter, Ref<BotController> target, int duckIndex) {
    const Ref<RocketController> duck = TakeIdleDuck();
    duck->Owner().SetActive(true);
    // Stays set after the duck's start, and ResetPowerups clears it for a new track.
    isRocketShot = true;
    EnabledPowerups.push_back(duck);
    duck->SetTarget(shooter, target, duck->ShowingDelay * float(Max(duckIndex, 0)));
}

void PowerUpsManager::ShieldSpawn(CharController& rider) {
    HapticManager::Apply(HapticEvent::PlayerLanded);
    SoundEffect::Play_Shield();
    // The Giant definition needs a prefab with both a Powerup and a ShieldController, since
    // neither result is tested.
    GetOrCreateController(PowerUpType::Giant)->GetComponent<ShieldController>()->SetTarget(rider);
}

void PowerUpsManager::EnableShield() {
    shieldTimer.Stop();
    shieldTimer = StartRoutine(ShieldTimer());
}

Routine PowerUpsManager::ShieldTimer() {
    isShieldOn = true;
    // The wait follows the race's clock. If the routine is stopped during it, the lines below do
    // not run, and EndFreezeAndShield has to do their work.
    co_await RaceDeterminism::WaitSeconds(GetGiantTime());
    CameraController::Instance()->SetPowerUpOffset(false);
    isShieldOn = false;
}

void PowerUpsManager::StartMagnetPowerUp(bool immediate) {
    GetOrCreateController(PowerUpType::Magnet)->GetComponent<PowerUpMagnetController>()->EnablePowerUp(immediate);
}

void PowerUpsManager::Freeze() {
    // A second freeze starts the full time over. It does not add to what was left.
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
    if (const Ref<PowerUpView> view = PowerUpView::Registered()) view->SetPowerUpSprite(type, seconds);
    else ReleasePowerUp();  // nobody would
}

void PowerUpsManager::ReleasePowerUp() {
    isPowerupCollected = false;
    // Both flags change together: one lets the next power-up be taken, the other lets the next
    // present appear.
    canSpawnPowerup = true;
}

bool PowerUpsManager::IsAnyControllerEffectActive() const {
    return std::ranges::any_of(controllerInstances,
                               [](const auto& entry) { return entry.second && entry.second->IsEffectActive(); });
}

void PowerUpsManager::DisableAllPowerUps() {
    for (const Ref<Powerup>& effect : std::exchange(EnabledPowerups, {}))
        if (effect) effect->DisablePowerUp();
    EndFreezeAndShield();
}

void PowerUpsManager::EndFreezeAndShield() {
    freezeTimer.Stop();
    shieldTimer.Stop();
    // Registered is used because this can run when no camera exists, and the offset is touched
    // only if a shield had been on.
    if (const Ref<CameraController> camera = CameraController::Registered(); camera && isShieldOn)
        camera->SetPowerUpOffset(false);
    isFreezed = isShieldOn = false;
}

// Clears flags and timers but leaves the controllers and EnabledPowerups alone; ending those is up
// to DisableAllPowerUps.
void PowerUpsManager::ResetPowerups() {
    EndFreezeAndShield();
    isRocketShot = isPowerupCollected = false;
}

}  // namespace flumeway
