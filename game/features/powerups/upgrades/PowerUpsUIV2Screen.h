// The powers' tab. With power tiers it only hosts their panel. Else it has a slot for each power-up and one button: a
// purchase is chosen and stored at once, and then shown as a roulette over the slots that ends in a small celebration.
#pragma once

#include "engine/async/Routine.h"
#include "game/features/powerups/upgrades/PowerUpUIV2Widget.h"
#include "game/foundation/CurrencyType.h"
#include "game/ui/views/UIView.h"

namespace engine {
class ParticleSystem;
}  // namespace engine

namespace flumeway {

class Grayscale;
class PowerLevelPanel;
class RisingToast;
class SharkUpgradePanel;

class PowerUpsUIV2Screen : public UIScreen {
    COMPONENT_TYPE(PowerUpsUIV2Screen, UIScreen)

public:
    engine::Ref<engine::SceneObject> widgetsParent;
    engine::Ref<PowerUpUIV2Widget> widgetPrefab;
    engine::Ref<engine::Button> upgradeButton;  // panels take the place of all that stands beside it
    engine::Ref<engine::Button> rvUpgradeButton;
    engine::Ref<Grayscale> upgradeButtonGrayscale;
    engine::Ref<engine::Label> upgradeButtonCostText;
    engine::Ref<engine::Image> upgradeButtonCurrencyIcon;
    engine::Ref<engine::SceneObject> upgradeNotificationObject;
    engine::Ref<engine::ParticleSystem> upgradeFXParticleSystem;
    engine::Ref<RisingToast> cantBuyToaster;
    engine::Ref<RisingToast> upgradeToaster;
    engine::Ref<RisingToast> descriptionToaster;
    engine::Ref<PowerLevelPanel> powerLevelPanelPrefab;
    engine::Ref<SharkUpgradePanel> sharkUpgradePanelPrefab;
    engine::Ref<engine::Image> backgroundGradient;  // the shark's panel may dress these two
    engine::Ref<engine::Graphic> backgroundPattern;

    static bool IsTabUnlocked();
    void PreOpen() override;
    void OnUpgradeButtonClicked();
    void ResetForFreeContent();

protected:
    void OnCreate() override;
    void OnClosed() override;

private:
    using Slot = engine::Ref<PowerUpUIV2Widget>;

    engine::SceneObject& HidePanelSiblings();  // gives the panel's parent
    void ShowPowerLevelPanel();
    void InstantiatePowerUpsWidgets();
    void RefreshUpgradeButtonAndNotifications();
    void OnCurrencyBalanceChanged(CurrencyType type, int change, engine::Ref<engine::SceneObject> origin);
    void OnPowerUpUpgrade(PowerUpType type);
    void SetDescriptionToasterActive(const PowerUpUIV2Widget& slot);

    void RVBuy();
    void OnRVWatched(bool success);
    void SetCantBuyToasterActive();
    void Upgrade();
    void SetUpgradeButtonInactive();
    Slot GetRandomPowerUpWidget();  // never the last one again
    engine::Task<> ShowPurchase(std::vector<Slot> roulette, PowerUpType type, int owedXp);
    void UpgradeWidgetSequence(PowerUpType type, int owedXp);
    void PlayUpgradeFx(const PowerUpUIV2Widget& slot);
    static std::string GetUpgradeToasterLocalizedText(PowerUpType type);
    void SetUpgradeToasterActive(const PowerUpUIV2Widget& slot);
    void OnUpgradeToasterAnimationDone();
    static void SetBarsInteractable(bool isInteractable);

    std::vector<Slot> widgets;  // in the catalogue's order; none with a panel
    int previousRandomWidgetIndex = -1;
    bool isShowingPurchase = false;
    engine::TweenHandle buttonMotion;
};

}  // namespace flumeway
