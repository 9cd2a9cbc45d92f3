// The rows of the older upgrade page, while they are enabled, and what may be asked about them.
#pragma once

#include "engine/core/Object.h"
#include "game/features/powerups/PowerUpDraw.h"

namespace flumeway {

class PowerUpWidget;

class PowerUpWidgets {
public:
    struct PowerUpStruc {
        PowerUpType PowerUp{};
        static const engine::FieldTable& Fields();
    };
    std::vector<PowerUpStruc> PowerUpShowConf;  // that GetPowerUp draws from

    void RegisterPowerUpWidget(engine::Ref<PowerUpWidget> widget);
    void UnregisterPowerUpWidget(engine::Ref<PowerUpWidget> widget) { std::erase(powerUpWidgets, widget); }
    void RefreshAllPowerUpWidgets();
    engine::Ref<PowerUpWidget> GetPowerUpWidget(PowerUpType type) const;
    PowerUpType GetPowerUp();  // an unlocked one; never the same twice

    // Names for missions; empty where none fits.
    std::string GetRandomPowerUp() const;
    std::string GetUpgradablePowerUp(int wantedUpgrades, bool isGenericParameter) const;

private:
    std::vector<engine::Ref<PowerUpWidget>> powerUpWidgets;
    PowerUpDraw draw;
};

}  // namespace flumeway
