#include "game/features/powerups/PowerUpsManager.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PowerRecords.h"

namespace flumeway {

FIELDS(PowerUpsManager, PowerupSpawnTimerSeconds)

bool PowerUpsManager::IsEnabled() { return bool(FeatureManager::Configuration().PowerUps); }
bool PowerUpsManager::IsStaticSpawningEnabled() {
    return FeatureManager::Configuration().PowerUps.Config().SpawnStaticPowerUps;
}
bool PowerUpsManager::IsGaugeActivationEnabled() {
    return IsEnabled() && FeatureManager::Configuration().PowerUps.Config().GaugeActivationEnabled;
}
void PowerUpsManager::CleanPowerUps() { NOT_BUILT_YET(); }
void PowerUpsManager::ResetPowerups() { NOT_BUILT_YET(); }
void PowerUpsManager::PrewarmPowerupPool() { NOT_BUILT_YET(); }
void PowerUpsManager::SpawnStaticPowerups() { NOT_BUILT_YET(); }
void PowerUpsManager::SpawnPooledPowerup(engine::SceneObject&) { NOT_BUILT_YET(); }
float PowerUpsManager::FurthestPowerupDistance() const {
    NOT_BUILT_YET();
    return 0;
}
float PowerUpsManager::LastPowerupDistance() const {
    NOT_BUILT_YET();
    return 0;
}
std::string PowerUpsManager::GetRandomUnlockedPowerUpV2Name() {
    NOT_BUILT_YET();
    return {};
}
std::string PowerUpsManager::GetUpgradablePowerUpV2(int, bool) const {
    NOT_BUILT_YET();
    return {};
}

}  // namespace flumeway
