// The ghost: the player is drawn in one clear material and passes through everything. It blinks in its last second.
#pragma once

#include "game/features/powerups/effects/Powerup.h"

namespace engine {
class Material;
class Renderer;
}  // namespace engine

namespace flumeway {

class PowerUpGhostController : public Powerup {
    COMPONENT_TYPE(PowerUpGhostController, Powerup)

public:
    static constexpr float BlinkWait = 0.25f;  // seconds

    engine::Ref<engine::Material> ghostMaterial;
    engine::Ref<engine::SceneObject> ghostActivationFxPrefab;
    int ghostSortingOrder = 1000;

    void Activate(CharController&) override { EnablePowerUp(); }
    void EnablePowerUp();
    void DisablePowerUp() override;
    void EnableBlinkMaterial();  // only the look: the player blinks for two seconds

private:
    struct OwnLook {
        engine::Ref<engine::Renderer> renderer;
        std::vector<engine::Ref<engine::Material>> materials;
        int sortingOrder = 0;
    };

    engine::Routine Run();
    engine::Routine Blink(float delay, bool clearsItself);
    void SaveAndSetPlayerRenderersToGhostMaterial(const CharController& rider);
    void SetGhostLook(bool isGhost);

    std::vector<OwnLook> ownLooks;
    engine::Ref<engine::SceneObject> ghostActivationFxObject;
};

}  // namespace flumeway
