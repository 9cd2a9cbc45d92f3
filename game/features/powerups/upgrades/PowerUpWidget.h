// One row of the older upgrade page: the player chooses the power-up, and each level has a price of its own. Levels
// share their stored keys with the newer page.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/features/powerups/PowerUpType.h"
#include "game/foundation/ExportableScripableObject.h"

namespace engine {
class ParticleSystem;
}  // namespace engine

namespace flumeway {

class Grayscale;

struct ElementLevelValues {
    int price = 0;  // coins
    float upgradeAmount = 0;
    static const engine::FieldTable& Fields();
};

class PowerUpData : public ExportableScripableObject {
    OBJECT_TYPE(PowerUpData, ExportableScripableObject)

public:
    std::vector<ElementLevelValues> PowerUpLevels;  // level 0 unlocks
};

class PowerUpWidget : public engine::Component {
    COMPONENT_TYPE(PowerUpWidget, engine::Component)

public:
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

    engine::Event<> UpgradeCanBeBought;
    engine::Event<> UpgradeBought;

    std::string GetPowerUpName() const { return std::string(engine::EnumName(powerUpType)); }
    int GetCurrentLevel() const;
    int GetMaxLevel() const { return int(powerUpData->PowerUpLevels.size()) - 1; }
    bool IsFirstUpgradeFree() const;
    bool IsLocked() const;
    bool IsMaxedOut() const { return NextLevel() > GetMaxLevel(); }
    bool HasEnoughCoinsToBuyNextUpgrade() const;
    float GetCurrentPowerUpValue() const;

    void TryUpgrade();
    void TryRVUpgrade();
    void RefreshWidget();
    void SetButtonActive(bool isActive);
    void SetNewGameObjectActive(bool isActive) { newGameObject->SetActive(isActive); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    int NextLevel() const { return IsLocked() ? 0 : GetCurrentLevel() + 1; }  // that is shown, checked and charged
    std::string WithUnit(float amount) const;
    void Upgrade();

    engine::Vector2 descriptionPlace;
    engine::Vector2 fillBarPlace;
};

}  // namespace flumeway
