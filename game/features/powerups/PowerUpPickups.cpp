/*
 * Brings presents onto the track and decides what a collected one holds. SpawnPowerUps adds its
 * pickups to allPowerups, which the distance getters read and CleanPowerUps empties into the pool.
 * The content is chosen at collection, not at spawning: first the forced shark, otherwise a draw
 * among the types unlocked at that moment. Race draws and engine draws share one PowerUpDraw, so
 * either kind affects what the next may repeat.
 */
#include "game/features/powerups/PowerUpPickups.h"

#include "engine/core/Random.h"
#include "engine/data/Preferences.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/PowerupController.h"
#include "game/foundation/GameObjectPool.h"
#include "game/foundation/motion/WaitForSecondsCache.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/CollectableSpawnManager.h"

namespace flumeway {

using namespace engine;

void PowerUpPickups::PrewarmPowerupPool() { GameObjectPool::GetOrCreatePool(PowerupPrefab, PowerupPoolPrewarm); }

PowerupController& PowerUpPickups::SpawnPooledPowerup(SceneObject& parent) {
    return *GameObjectPool::GetOrCreatePool(PowerupPrefab, PowerupPoolPrewarm)
                ->Pop({}, {}, &parent)
                ->GetComponent<PowerupController>();
}

Routine PowerUpPickups::SpawnPowerUps(Ref<SceneObject> parent) {
    for (;;) {
        co_await WaitForSecondsCache::GetRandom(PowerupSpawnTimerSeconds.x, PowerupSpawnTimerSeconds.y);
        // Asked again after each wait, so presents start to come once a type is unlocked, without
        // restarting the routine.
        if (levels.GetUnlockedPowerUps().empty()) continue;
        PowerupController& pickup = SpawnPooledPowerup(*parent);
        pickup.Init();
        allPowerups.push_back(&pickup);
    }
}

void PowerUpPickups::SpawnStaticPowerups() {
    const StaticPowerUpSettings& rows = levels.powerUpsV2Configuration->staticPowerUpSettings;
    CollectableSpawnManager::Instance()->SpawnCollectablesEvenly(
        CollectableType::PowerUps, rows.startPercentage, rows.endPercentage, rows.numSteps, rows.numTailedCoins);
}

void PowerUpPickups::CleanPowerUps() {
    while (!allPowerups.empty()) {
        const Ref<PowerupController> last = allPowerups.back();
        allPowerups.pop_back();
        // The entry is already off the list, so an empty reference is simply dropped and the loop
        // still ends.
        if (last) last->ReturnToPool();
    }
}

float PowerUpPickups::FurthestPowerupDistance() const {
    float furthest = 0;
    for (const Ref<PowerupController>& pickup : allPowerups)
        if (pickup) furthest = Max(furthest, pickup->splinePos());
    return furthest;
}

float PowerUpPickups::LastPowerupDistance() const {
    return !allPowerups.empty() && allPowerups.back() ? allPowerups.back()->splinePos() : 0;
}

// Which one it is.

bool PowerUpPickups::HasForcedFtueSharkPowerUp() { return Preferences::GetInt(FtueForcedSharkPowerUpKey) == 1; }
void PowerUpPickups::MarkFtueForcedSharkPowerUp() { Preferences::SetInt(FtueForcedSharkPowerUpKey, 1); }

bool PowerUpPickups::ShouldForceFtueShark() {
    return !HasForcedFtueSharkPowerUp() && FtueRaceHelper::IsFtueCupRaceWithinFirstThreeRaces();
}

PowerUpType PowerUpPickups::GetPowerUpOnCollection() {
    if (!ShouldForceFtueShark()) return GetRandomPowerUpV2(RaceDeterminism::PowerUpStream);
    // Marked before the shark is handed out, so the next collection goes to the normal draw. The
    // shark comes even if it is still locked.
    MarkFtueForcedSharkPowerUp();
    return PowerUpType::Shark;
}

PowerUpType PowerUpPickups::GetRandomPowerUpV2(int raceStream) {
    const PowerUpLevels::Types types = levels.GetUnlockedPowerUps();
    if (types.empty()) return PowerUpType::None;
    const int count = int(types.size());
    // Both ranges must end before count, as the result is an index. With three types, drawing
    // place 2 after place 2 gives (2 + 1) % 3 = 0; a single type does repeat.
    return draw.Pick(types, raceStream < 0 ? Random::Range(0, count) : RaceDeterminism::Range(raceStream, 0, count));
}

std::string PowerUpPickups::GetRandomUnlockedPowerUpV2Name() {
    const PowerUpType type = PowerTiersRuntime::IsPowerLevelEnabled() ? PowerUpType::Shark : GetRandomPowerUpV2();
    return type == PowerUpType::None ? "" : levels.GetPowerUpName(type);
}

}  // namespace flumeway
