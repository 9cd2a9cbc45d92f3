// The shark as a power-up: it waits for its announcement, turns PlayerShark on, and seats a copy of the rider on it.
// With power tiers the ride ends by PlayerShark's own timer, which knock-outs lengthen.
#pragma once

#include "game/features/powerups/effects/Powerup.h"

namespace flumeway {

class PowerUpSharkController : public Powerup {
    COMPONENT_TYPE(PowerUpSharkController, Powerup)

public:
    void Activate(CharController&) override { EnablePowerUp(); }
    void EnablePowerUp();
    void DisablePowerUp() override;
    static bool IsOnRaceTrack();  // the player slides, and not towards a gap

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    engine::Routine Run();
    void StartRide();
    void CancelSharkIntro();
    void ClearCharCopy() { Destroy(charCopy); }  // the next race may see another outfit

    engine::Ref<engine::SceneObject> charCopy, ring;  // the ring is for the way down
    engine::Pose seat;                                // as it was last
    engine::RoutineHandle _powerUpRoutine;
    bool _isSharkIntroWaiting = false;
};

}  // namespace flumeway
