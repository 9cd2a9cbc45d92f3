// Freezes every rival where it is, in a block of ice.
#pragma once

#include "game/features/powerups/effects/Powerup.h"

namespace flumeway {

class FreezeController : public Powerup {
    COMPONENT_TYPE(FreezeController, Powerup)

public:
    engine::Ref<engine::SceneObject> freezeObj;  // that each rival wears

    void Activate(CharController& owner) override;
    void DisablePowerUp() override;
    static void ThawAllRivals();

private:
    engine::Routine Run();

    engine::Ref<engine::SceneObject> freezeWave;  // of the player
    bool hasFrozen = false;
};

}  // namespace flumeway
