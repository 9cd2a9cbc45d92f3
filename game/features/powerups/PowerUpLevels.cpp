/*
 * Combines the catalogue, the stored levels and the remote tables into what a power-up can do now.
 * Preferences hold just a level for a type; its strength is worked out from EffectAmountToAdd at
 * each request. The level getters go through EffectsOf, which gives null for a type without
 * settings or data, so such a type comes out as locked and without effect. PrepareLevels has to
 * run before the getters, because it imports the tables they read.
 */
#include "game/features/powerups/PowerUpLevels.h"

#include "engine/data/Preferences.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/PowerUpFeature.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/texts/Localization.h"
#include "game/race/track/LevelManager.h"

#include <numeric>

namespace flumeway {

using namespace engine;

void PowerUpLevels::PrepareLevels() {
    for (const PowerUpSettings& settings : powerUpsV2Configuration->powerUpSettings) {
        if (!settings.data) continue;
        // An empty text keeps the table the catalogue holds. The import comes before the unlock
        // test below, which may read its flag from the same data.
        if (const std::string_view json = GetPowerUpDataJson(settings.type); !json.empty())
            settings.data->ImportFromJson(json);
        const std::string key = GetPlayerPrefPowerUpKey(settings.type);
        // Has guards a level already earned, which would otherwise fall back to 0 at the next
        // launch.
        if (IsPowerUpInitiallyUnlocked(settings) && !Preferences::Has(key)) Preferences::SetInt(key, 0);
    }
}

// The catalogue.

const PowerUpSettings* PowerUpLevels::GetPowerUpSettings(PowerUpType type) const {
    for (const PowerUpSettings& settings : powerUpsV2Configuration->powerUpSettings)
        if (settings.type == type) return &settings;
    return nullptr;
}

Ref<PowerUpDefinition> PowerUpLevels::GetPowerUpDefinition(PowerUpType type) const {
    const PowerUpSettings* const settings = GetPowerUpSettings(type);
    return settings ? settings->definition : nullptr;
}

const std::vector<float>* PowerUpLevels::EffectsOf(PowerUpType type) const {
    const PowerUpSettings* const settings = GetPowerUpSettings(type);
    return settings && settings->data ? &settings->data->EffectAmountToAdd : nullptr;
}

std::string PowerUpLevels::GetPlayerPrefPowerUpKey(PowerUpType type) {
    // The enumerator's name is part of the key, so renaming one would orphan the levels players
    // have stored.
    return std::string("PowerUp").append(EnumName(type));
}

std::string_view PowerUpLevels::GetPowerUpDataJson(PowerUpType type) {
    switch (type) {
        case PowerUpType::Freeze: return PowerUpFeature::Config().FreezeConfigurationJson;
        case PowerUpType::RubberDuck: return PowerUpFeature::Config().RubberDuckConfigurationJson;
        case PowerUpType::Shock: return PowerUpFeature::Config().ShockConfigurationJson;
        case PowerUpType::Giant: return PowerUpFeature::Config().GiantConfigurationJson;
        case PowerUpType::Ghost: return PowerUpFeature::Config().GhostConfigurationJson;
        case PowerUpType::Magnet: return PowerUpFeature::Config().MagnetConfigurationJson;
        case PowerUpType::Wave: return PowerUpFeature::Config().WaveConfigurationJson;
        case PowerUpType::Shark: return PowerUpFeature::Config().SharkConfigurationJson;
        default: return {};
    }
}

// Levels.

bool PowerUpLevels::IsPowerUpInitiallyUnlocked(const PowerUpSettings& settings) {
    if (!settings.data) return false;
    // The gauge's own list replaces the flag in the data here, whether or not the player has
    // reached power-ups yet.
    if (!PowerUpFeature::IsGaugeAbConfigured()) return settings.data->IsInitiallyUnlocked;
    return std::ranges::count(PowerUpFeature::Config().GaugeInitiallyUnlockedPowerUpTypes, int(settings.type)) > 0;
}

bool PowerUpLevels::IsPowerUpV2Locked(PowerUpType type) const {
    return !EffectsOf(type) || !Preferences::Has(GetPlayerPrefPowerUpKey(type));
}

PowerUpLevels::Types PowerUpLevels::GetUnlockedPowerUps() const {
    Types types;
    for (const PowerUpSettings& settings : powerUpsV2Configuration->powerUpSettings)
        if (IsRealPowerUp(settings.type) && !IsPowerUpV2Locked(settings.type)) types.push_back(settings.type);
    return types;
}

int PowerUpLevels::GetPowerUpV2MaxLevel(PowerUpType type) const {
    const std::vector<float>* const effects = EffectsOf(type);
    // Levels count from 0, so a table of five entries ends at level 4. An empty table gives -1,
    // which the effect getters test for.
    return effects ? int(effects->size()) - 1 : 0;
}

int PowerUpLevels::GetPowerUpV2CurrentLevel(PowerUpType type) const {
    // The cap covers a table that has become shorter: a stored 6 with five entries reads as 4. The
    // stored number itself stays.
    return Min(Preferences::GetInt(GetPlayerPrefPowerUpKey(type)), GetPowerUpV2MaxLevel(type));
}

float PowerUpLevels::GetPowerUpCurrentLevelTotalEffect(PowerUpType type) const {
    const std::vector<float>* const effects = EffectsOf(type);
    const int level = GetPowerUpV2CurrentLevel(type);
    // The entries are steps, not totals: with 5, 1 and 1.5, level 0 gives 5 and level 2 gives 7.5.
    // A level of -1 from an empty table ends in 0 instead of reading past it.
    return effects && level >= 0 ? std::accumulate(effects->begin(), effects->begin() + level + 1, 0.0f) : 0;
}

float PowerUpLevels::GetPowerUpCurrentLevelAddedEffect(PowerUpType type) const {
    const std::vector<float>* const effects = EffectsOf(type);
    const int level = GetPowerUpV2CurrentLevel(type);
    // Only the step of the current level: 1.5 at level 2 of the same example.
    return effects && level >= 0 ? (*effects)[size_t(level)] : 0;
}

float PowerUpLevels::GetPowerUpEffectValue(PowerUpType type) const {
    constexpr float Unlimited = 9999;
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    const bool isUnlimited =
        definition && definition->unlimitedInSlingshot && LevelManager::CurrentMode() == LevelMode::Slingshot;
    return isUnlimited ? Unlimited : GetPowerUpCurrentLevelTotalEffect(type);
}

float PowerUpLevels::GetSharkDuration() const {
    const PowerTiersSession* const race = PowerTiersRuntime::ActiveSession();
    // During a race the session's duration goes before the upgrade table, which serves only when
    // no session is active.
    return race ? race->SharkDuration() : GetPowerUpCurrentLevelTotalEffect(PowerUpType::Shark);
}

// Texts.

std::string PowerUpLevels::GetPowerUpTranslationKeyByType(PowerUpType type) const {
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    return definition ? definition->nameLocKey : "";
}

std::string PowerUpLevels::GetPowerUpName(PowerUpType type) const {
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    const std::string name =
        definition ? Localization::TranslationOr(definition->nameLocKey, definition->fallbackName) : "";
    // The enumerator's name is the last resort, both without a definition and when translation and
    // fallback come out empty.
    return name.empty() ? std::string(EnumName(type)) : name;
}

std::string PowerUpLevels::GetPowerUpDescription(PowerUpType type) const {
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    if (!definition) return {};
    // The amount is GetPowerUpEffectValue, so in the slingshot mode an unlimited type passes 9999
    // to the formatter.
    return PowerUpTextFormatter::Description(definition, Localization::GetTranslation(definition->descriptionLocKey),
                                             GetPowerUpEffectValue(type));
}

std::string PowerUpLevels::GetUpgradeUnitText(PowerUpType type) const {
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    const bool hasKey = definition && !definition->upgradeUnitLocKey.empty();
    return PowerUpTextFormatter::UpgradeUnit(definition,
                                             hasKey ? Localization::GetTranslation(definition->upgradeUnitLocKey) : "");
}

void PowerUpLevels::ReportMission(MissionsType mission, PowerUpType type) const {
    MissionsReportController::ReportMission(mission, {{MissionsReportParamType::PowerUp_Name, GetPowerUpName(type)}});
}

}  // namespace flumeway
