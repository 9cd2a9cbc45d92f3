// What designers say of each power-up: how strong it is at each level, its texts, its icon and its effect.
#pragma once

#include "engine/picture/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "game/features/powerups/PowerUpType.h"
#include "game/foundation/ExportableScripableObject.h"

namespace flumeway {

class PowerUpV2Data : public ExportableScripableObject {
    OBJECT_TYPE(PowerUpV2Data, ExportableScripableObject)

public:
    bool IsInitiallyUnlocked = false;
    std::vector<float> EffectAmountToAdd;  // at 0 the effect of level 0, then what each level adds
};

class PowerUpDefinition : public engine::DataAsset {
    OBJECT_TYPE(PowerUpDefinition, engine::DataAsset)

public:
    engine::Ref<engine::SceneObject> controllerPrefab;  // with a Powerup; may be none
    std::string nameLocKey;
    std::string fallbackName;
    std::string descriptionLocKey;          // its text has "{[x]}" for the effect
    std::string descriptionFallbackFormat;  // has "{0}"
    std::string upgradeUnitLocKey;
    std::string upgradeUnitFallback = "s";
    bool spaceBeforeUnit = false;
    bool effectIsInteger = false;
    bool unlimitedInSlingshot = false;
};

struct PowerUpSettings {
    PowerUpType type{};
    engine::Ref<engine::Sprite> iconSprite;
    engine::Ref<PowerUpV2Data> data;  // none: locked for good
    engine::Ref<PowerUpDefinition> definition;
    static const engine::FieldTable& Fields();
};

struct StaticPowerUpSettings {  // rows of pickups that lie there from the countdown on
    int startPercentage = 25;   // of the track
    int endPercentage = 85;
    int numSteps = 4;
    int numTailedCoins = 5;
    static const engine::FieldTable& Fields();
};

class PowerUpsConfiguration : public ExportableScripableObject {
    OBJECT_TYPE(PowerUpsConfiguration, ExportableScripableObject)

public:
    std::vector<PowerUpSettings> powerUpSettings;  // in the order of the upgrade page
    StaticPowerUpSettings staticPowerUpSettings;
};

struct PowerUpTextFormatter {
    static constexpr std::string_view EffectPlaceholder = "{[x]}";
    static constexpr std::string_view DefaultUnit = "s";
    using Definition = engine::Ref<PowerUpDefinition>;  // may be none

    static std::string Description(Definition definition, std::string_view translation, float effectValue);
    static std::string ReplacePlaceholder(std::string input, std::string_view replacement);
    static std::string UpgradeUnit(Definition definition, std::string_view translation);
    static std::string UpgradeToaster(Definition definition, float addedEffect, std::string_view unit);  // "+0.5s"
};

}  // namespace flumeway
