#include "game/race/track/TimedSpawns.h"

#include "engine/scene/SceneObject.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/PowerupController.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/GameObjectPool.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/BoosterController.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/RaceGemManager.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr int RaceGemPoolPrewarm = 1, BoosterPoolPrewarm = 2;

bool IsPlayerBoosting() {
    const Ref<CharController> rider = PlayerController::Rider();
    return rider && rider->CharacterInteractionStatus() == CharInteractionStatus::Boosting;
}

}  // namespace

void TimedSpawns::PrewarmRaceSpawnPools() {
    if (LevelManager::IsNormalMode() && FeatureManager::Configuration().HybridMeta)
        GameObjectPool::GetOrCreatePool(RaceGemManager::Instance()->raceGemTemplate, RaceGemPoolPrewarm);
    if (CanSpawnPowerUps() && !PowerUpsManager::IsStaticSpawningEnabled())
        PowerUpsManager::Instance()->PrewarmPowerupPool();
    if (RaceManager::Instance()->BoostersEnabled && track.BoosterPrefab)
        GameObjectPool::GetOrCreatePool(track.BoosterPrefab, BoosterPoolPrewarm);
}

// Boosters.

void TimedSpawns::StartBoosters() {
    CleanBoosters();  // a race is prepared twice where the cup brings another world
    if (RaceManager::Instance()->BoostersEnabled && !track.Content().SuppressRandomCollectables())
        boosterSpawnTimerC = track.StartRoutine(BoosterSpawnTimer());
}

Routine TimedSpawns::BoosterSpawnTimer() {
    const Vector2 seconds = track.BoosterSpawnTimerSeconds;
    while (!GameManager::GameStarted()) co_await NextPhysicsStep();  // menu and countdown take their own time
    while (seconds.y > 0) {                                          // without an interval there are none
        co_await RaceDeterminism::WaitRandomStepSeconds(RaceDeterminism::BoosterStream, seconds.x, seconds.y);
        if (IsPlayerBoosting()) continue;
        const Ref<SceneObject> object =
            GameObjectPool::GetOrCreatePool(track.BoosterPrefab, BoosterPoolPrewarm)->Pop({}, {}, &track.Owner());
        const Ref<BoosterController> booster = object->GetComponent<BoosterController>();
        booster->Init();
        boosters.push_back(booster);
    }
}

void TimedSpawns::CleanBoosters() {
    boosterSpawnTimerC.Stop();
    for (const Ref<BoosterController>& booster : std::exchange(boosters, {}))
        if (booster && booster->Owner().IsActiveInTree()) booster->ReturnToPool();
}

// Power-ups.

bool TimedSpawns::CanSpawnPowerUps() const {
    const Ref<PowerUpsManager> powerUps = PowerUpsManager::Registered();
    return LevelManager::IsNormalMode() && powerUps && powerUps->canSpawnPowerup && PowerUpsManager::IsEnabled() &&
           !PowerUpsManager::IsGaugeActivationEnabled() && !track.Content().SuppressRandomCollectables();
}

void TimedSpawns::TrySpawnStaticPowerUps() {
    if (CanSpawnPowerUps() && PowerUpsManager::IsStaticSpawningEnabled())
        PowerUpsManager::Instance()->SpawnStaticPowerups();
}

void TimedSpawns::TrySpawnDynamicPowerUps() {
    if (!CanSpawnPowerUps() || PowerUpsManager::IsStaticSpawningEnabled() || std::exchange(isSpawningBoxes, true))
        return;
    PowerUpsManager::Instance()->CleanPowerUps();
    spawniningPowerups = track.StartRoutine(PowerUpSpawnTimer());
}

Routine TimedSpawns::PowerUpSpawnTimer() {
    for (;;) {
        while (!GameManager::GameStarted()) co_await NextPhysicsStep();  // a frame may hold any number of steps
        const Vector2 seconds = PowerUpsManager::Instance()->PowerupSpawnTimerSeconds;
        if (seconds.y <= 0) co_return;
        co_await RaceDeterminism::WaitRandomSeconds(RaceDeterminism::PowerUpStream, seconds.x, seconds.y);
        if (PowerUpsManager::Instance()->GetUnlockedPowerUps().empty()) continue;  // it would hold nothing
        PowerupController& pickup = PowerUpsManager::Instance()->SpawnPooledPowerup(track.Owner());
        pickup.Init();
        PowerUpsManager::Instance()->allPowerups.push_back(&pickup);
    }
}

void TimedSpawns::StopSpawningPowerUps() {
    spawniningPowerups.Stop();
    isSpawningBoxes = false;
    if (const Ref<PowerUpsManager> powerUps = PowerUpsManager::Registered()) powerUps->CleanPowerUps();
}

// The gem.

void TimedSpawns::SpawnGem() {
    if (IsGemSpawned || track.Content().SuppressRandomCollectables() || !FeatureManager::Configuration().HybridMeta ||
        !LevelManager::IsNormalMode())
        return;
    gemCoroutine = track.StartRoutine(SpawnGemCoroutine());
}

Routine TimedSpawns::SpawnGemCoroutine() {
    IsGemSpawned = true;
    const Ref<RaceGemManager> gems = RaceGemManager::Instance();
    co_await RaceDeterminism::WaitRandomSeconds(RaceDeterminism::GemStream, gems->spawnTimeMinMax.x,
                                                gems->spawnTimeMinMax.y);
    if (PlayerController::Rider()->Tally().wasRaceGemPickedUp) co_return;
    const Ref<SceneObject> object =
        GameObjectPool::GetOrCreatePool(gems->raceGemTemplate, RaceGemPoolPrewarm)->Pop({}, {}, &track.Owner());
    const Ref<RaceGemController> gem = object->GetComponent<RaceGemController>();
    gems->CurrentGems.push_back(gem);
    gem->Init();
}

void TimedSpawns::StopSpawningGem() {
    IsGemSpawned = false;
    RaceGemManager::Instance()->DestroyCurrentGems();
    gemCoroutine.Stop();
}

}  // namespace flumeway
