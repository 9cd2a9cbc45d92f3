// The older upgrade page: a list of PowerUpWidgets. No tab leads to it.
#pragma once

#include "game/ui/views/UIView.h"

namespace engine {
class ScrollView;
}  // namespace engine

namespace flumeway {

class PowerUpWidget;

class PowerUpsScreen : public UIScreen {
    COMPONENT_TYPE(PowerUpsScreen, UIScreen)

public:
    engine::Ref<engine::ScrollView> scrollView;

    bool CanUpgradeAnyPowerup() const { return bool(GetFirstUpgradablePowerUpWidget()); }
    engine::Ref<PowerUpWidget> GetFirstUpgradablePowerUpWidget() const;  // that coins can buy
    void Focus();                                                        // scrolls there, in the next frame
    void SetS12PowerUpsNewGameObjectActive(bool isActive);               // marks ghost, magnet and wave as new

protected:
    void OnStart() override;
    void OnOpened() override;

private:
    void UpdateNotification();

    std::vector<engine::Ref<PowerUpWidget>> enabledPowerUpWidgets;
};

}  // namespace flumeway
