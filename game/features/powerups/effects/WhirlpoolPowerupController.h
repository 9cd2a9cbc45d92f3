// Catches every rival in a whirlpool, which spins it. No type of
// power-up leads to it: whoever wants one starts it here.
#pragma once

#include "game/features/powerups/effects/Powerup.h"

namespace flumeway {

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
