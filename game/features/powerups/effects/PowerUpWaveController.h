// The wave: it lifts the player, takes the steering, and carries them through everything in the way.
#pragma once

#include "game/features/powerups/effects/Powerup.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

class PowerUpWaveController : public Powerup {
    COMPONENT_TYPE(PowerUpWaveController, Powerup)

public:
    static constexpr float HeightAnimInDuration = 1;  // seconds
    static constexpr float HeightAnimOutDuration = 0.5f;
    static constexpr float CharHeightOffset = 1.7f;  // metres
    static constexpr float WaveHeightOffset = 2.1f;

    engine::Ref<engine::SceneObject> waveVisualPrefab;  // follows the rider; its first child sinks at the end
    engine::Curve accelerationCurve;                    // over the ride, from 0 to 1
    float maxAcceleration = 0;                          // units per second, where the curve is 1

    void Activate(CharController&) override { EnablePowerUp(); }
    void EnablePowerUp();
    void DisablePowerUp() override;

protected:
    void OnLateFrame() override;

private:
    engine::Routine Run();
    void StartWave(float seconds);
    engine::Tween MoveToHeight(engine::Ref<engine::SceneObject> object, float height, float seconds);
    void OnOffsetWaveComplete();

    engine::Ref<engine::SceneObject> playerVisualContainer;
    engine::Ref<engine::SceneObject> waveVisualObject;
    float _charRestHeight = 0;  // local
    bool _isWaveStarted = false;
    MotionGroup _offsetMotions;
    engine::RoutineHandle _powerUpRoutine;
};

}  // namespace flumeway
