// One row of the older upgrade page, where the player chooses the power-up. PowerUpLadder decides and pays.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/features/powerups/upgrades/PowerUpLadder.h"

namespace engine {
class ParticleSystem;
}  // namespace engine

namespace flumeway {

class Grayscale;

// Keeps no level or price of its own. Each question goes to a ladder built on the spot, so the row
// can't show a stale copy after a refresh.
class PowerUpWidget : public engine::Component {
    COMPONENT_TYPE(PowerUpWidget, engine::Component)

public:
    // Must be set before Ladder is called, which dereferences it. OnStart may overwrite its
    // contents.
    engine::Ref<PowerUpData> powerUpData;
    PowerUpType powerUpType{};
    engine::Ref<engine::SceneObject> lockObject;
    engine::Ref<engine::RectTransform> descriptionTransform;  // these two move down once the buttons are gone
    engine::Ref<engine::RectTransform> fillBarTransform;
    float maxedOutOffsetY = 60;
    engine::Ref<engine::Image> fillBarImage;
    engine::Ref<engine::Label> fillBarText;
    engine::Ref<engine::Label> effectText;
    engine::Ref<engine::Label> priceText;
    engine::Ref<engine::Label> rvEffectText;
    engine::Ref<engine::Button> upgradeButton;
    engine::Ref<engine::Button> rvUpgradeButton;
    engine::Ref<engine::ParticleSystem> upgradeParticleSystem;
    engine::Ref<engine::SceneObject> newGameObject;
    engine::Ref<engine::SceneObject> canBuyWithCoinNotificationObject;
    engine::Ref<Grayscale> grayscale;  // of what shows the power-up

    // Raised by each refresh that finds the next level affordable, so listeners can hear it
    // repeatedly for the same level.
    engine::Event<> UpgradeCanBeBought;
    // Raised after the level has climbed and the row is redrawn, so listeners see the new state.
    engine::Event<> UpgradeBought;

    std::string GetPowerUpName() const { return std::string(engine::EnumName(powerUpType)); }
    PowerUpLadder Ladder() const { return {powerUpType, *powerUpData}; }

    void TryUpgrade();
    void TryRVUpgrade();
    void RefreshWidget();
    // Changes only whether the buttons react; RefreshWidget decides which of them is visible.
    void SetButtonActive(bool isActive);
    void SetNewGameObjectActive(bool isActive) { newGameObject->SetActive(isActive); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    std::string WithUnit(float amount) const;
    void Upgrade();

    // Positions as laid out, saved before the first shift.
    engine::Vector2 descriptionPlace;
    engine::Vector2 fillBarPlace;
};

}  // namespace flumeway
