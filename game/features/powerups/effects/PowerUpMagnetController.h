// The magnet: it lays a row of coins ahead, and draws coins, gems and keys to the player.
#pragma once

#include "game/features/powerups/effects/Powerup.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

class PowerUpMagnetController : public Powerup {
    COMPONENT_TYPE(PowerUpMagnetController, Powerup)

public:
    static constexpr float MagnetVisualScaleDuration = 0.5f;  // seconds

    engine::Ref<engine::SceneObject> magnetVisualPrefab;
    engine::Ref<engine::SceneObject> magnetColliderPrefab;  // with a PowerUpMagnetCollider

    void Activate(CharController&) override { EnablePowerUp(false); }
    void EnablePowerUp(bool immediate);  // immediate: without being shown on the race's screen
    void DisablePowerUp() override;

private:
    void OnEnable() override;
    void HideVisual();
    engine::Routine Run(bool immediate);
    void LayCoins(const CharController& rider);
    void ScaleVisual(engine::Vector3 from, engine::Vector3 to);

    engine::Ref<engine::SceneObject> magnetColliderObject;  // both on the rider
    engine::Ref<engine::SceneObject> magnetVisualObject;
    MotionGroup _visualMotions;
    engine::RoutineHandle run;
};

}  // namespace flumeway
