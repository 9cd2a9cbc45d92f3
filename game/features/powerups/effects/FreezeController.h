// Effects that hold every rival where it is: in ice, or in a whirlpool.
#pragma once

#include "game/features/powerups/effects/Powerup.h"

namespace flumeway {

class FreezeController : public Powerup {
    COMPONENT_TYPE(FreezeController, Powerup)

public:
    engine::Ref<engine::SceneObject> freezeObj;  // that each rival wears

    void Activate(CharController& owner) override;
    void DisablePowerUp() override;

private:
    engine::Routine Run();

    engine::Ref<engine::SceneObject> freezeWave;  // of the player
    bool hasFrozen = false;
};

// No type of power-up leads to it.
class WhirlpoolPowerupController : public Powerup {
    COMPONENT_TYPE(WhirlpoolPowerupController, Powerup)

public:
    struct SettingsClass {
        float duration = 5;  // seconds
        float RotationDuration = 1;
        engine::Ref<engine::SceneObject> WhirlpoolPrefab;
        static const engine::FieldTable& Fields();
    };
    SettingsClass Settings;

    void StartWhirlpool() { run = StartRoutine(Run()); }
    void DisablePowerUp() override;

private:
    engine::Routine Run();

    engine::RoutineHandle run;
};

}  // namespace flumeway
