/*
 * Carries out what an air item does to a racer, either a change of air speed or a spin.
 */
#include "game/race/skyroutes/SkyAirEffects.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"

namespace flumeway {

void FlightSpeedAirEffect::Apply(CharRigidController& body, CharController& racer) {
    const engine::Ref<PowerUpsManager> powerUps = PowerUpsManager::Registered();
    const bool isShielded = racer.IsPlayer() && powerUps && powerUps->isShieldOn;
    // A shielded player still gets a multiplier of 1.3 but not one of 0.7; for other racers
    // isShielded is false.
    if (multiplier >= 1 || !isShielded) body.AddAirSpeedModifier(multiplier, seconds);
}

void SpinAirEffect::Apply(CharRigidController&, CharController& racer) { racer.PlayAirObstacleSpin(); }

}  // namespace flumeway
