/*
 * Reads the feature configuration anew on each call and stores nothing itself; the gauge needs
 * both the player's gate and the remote switch, while static spawning looks at its switch alone.
 */
#include "game/features/powerups/PowerUpFeature.h"

#include "game/foundation/FeatureManager.h"

namespace flumeway {

const PowerUpsRemoteConfiguration& PowerUpFeature::Config() {
    return FeatureManager::Configuration().PowerUps.Config();
}
bool PowerUpFeature::IsEnabled() { return FeatureManager::IsOn(&FeatureConfiguration::PowerUps); }
bool PowerUpFeature::IsStaticSpawningEnabled() { return Config().SpawnStaticPowerUps; }
bool PowerUpFeature::IsGaugeActivationEnabled() { return IsEnabled() && IsGaugeAbConfigured(); }
bool PowerUpFeature::IsGaugeAbConfigured() { return Config().GaugeActivationEnabled; }

}  // namespace flumeway
