#include "game/features/powerups/PowerUpsManager.h"

#include "engine/data/Preferences.h"
#include "engine/sound/AudioSource.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/texts/Localization.h"
#include "game/race/flow/EventBus.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"

#include <numeric>

namespace flumeway {

using namespace engine;

FIELDS(PowerUpsManager::PowerUpStruc, PowerUp)
FIELDS(PowerUpsManager, powerUpsV2Configuration, PowerupPrefab, PowerupSpawnTimerSeconds, PowerUpShowConf,
       powerUpAudioSource)

const PowerUpsRemoteConfiguration& PowerUpsManager::Config() {
    return FeatureManager::Configuration().PowerUps.Config();
}
bool PowerUpsManager::IsEnabled() { return FeatureManager::IsOn(&FeatureConfiguration::PowerUps); }

void PowerUpsManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    SetMasterVolume(masterVolume);
    RaceDeterminism::RaceClockStarted().Add(this, &PowerUpsManager::ResetRaceDraws);
}

void PowerUpsManager::SetMasterVolume(float value) {
    if (!internalVolume) internalVolume = powerUpAudioSource->Volume();
    masterVolume = value;
    powerUpAudioSource->SetVolume(*internalVolume * value);
}

void PowerUpsManager::OnStart() {
    for (const PowerUpSettings& settings : powerUpsV2Configuration->powerUpSettings) {
        if (!settings.data) continue;
        if (const std::string_view json = GetPowerUpDataJson(settings.type); !json.empty())
            settings.data->ImportFromJson(json);
        const std::string key = GetPlayerPrefPowerUpKey(settings.type);
        if (IsPowerUpInitiallyUnlocked(settings) && !Preferences::Has(key)) Preferences::SetInt(key, 0);
    }

    // Levels that were bought before purchases were counted raise the price all the same.
    constexpr std::string_view AdjustedKey = "PowerUpAdjusted";
    if (Preferences::GetInt(AdjustedKey) != 0) return;
    int purchases = Preferences::GetInt(PurchaseCountKey);
    for (const PowerUpType type : RealPowerUpTypes) purchases += Max(GetPowerUpV2CurrentLevel(type), 0);
    Preferences::SetInt(PurchaseCountKey, purchases);
    Preferences::SetInt(AdjustedKey, 1);
}

// The race's screen asks at the start of a race whether it has tiers: it must hear of that start after the manager.
void PowerUpsManager::OnEnable() {
    EventBus::OnDie.Add(this, &PowerUpsManager::DisableAllPowerUps);
    EventBus::OnFinishJumpStart.Add(this, &PowerUpsManager::DisableAllPowerUps);
    EventBus::OnRaceStart.Add(this, &PowerUpsManager::OnRaceStartGauge);
    EventBus::OnGameCompleted.Add(this, &PowerUpsManager::EndFreezeAndShield);
    EventBus::OnGameCompleted.Add(this, &PowerUpsManager::UnsubscribePerfectLanding);
    EventBus::OnPlayerKill.Add(this, &PowerUpsManager::OnPlayerKillGauge);
    EventBus::OnLongFly.Add(this, &PowerUpsManager::OnLongFlyGauge);
}

void PowerUpsManager::OnDisable() {
    EventBus::OnDie.Remove(this, &PowerUpsManager::DisableAllPowerUps);
    EventBus::OnFinishJumpStart.Remove(this, &PowerUpsManager::DisableAllPowerUps);
    EventBus::OnRaceStart.Remove(this, &PowerUpsManager::OnRaceStartGauge);
    EventBus::OnGameCompleted.Remove(this, &PowerUpsManager::EndFreezeAndShield);
    EventBus::OnGameCompleted.Remove(this, &PowerUpsManager::UnsubscribePerfectLanding);
    EventBus::OnPlayerKill.Remove(this, &PowerUpsManager::OnPlayerKillGauge);
    EventBus::OnLongFly.Remove(this, &PowerUpsManager::OnLongFlyGauge);
    UnsubscribePerfectLanding();
}

// The catalogue.

const PowerUpSettings* PowerUpsManager::GetPowerUpSettings(PowerUpType type) const {
    for (const PowerUpSettings& settings : powerUpsV2Configuration->powerUpSettings)
        if (settings.type == type) return &settings;
    return nullptr;
}

Ref<PowerUpDefinition> PowerUpsManager::GetPowerUpDefinition(PowerUpType type) const {
    const PowerUpSettings* const settings = GetPowerUpSettings(type);
    return settings ? settings->definition : nullptr;
}

const std::vector<float>* PowerUpsManager::EffectsOf(PowerUpType type) const {
    const PowerUpSettings* const settings = GetPowerUpSettings(type);
    return settings && settings->data ? &settings->data->EffectAmountToAdd : nullptr;
}

std::string PowerUpsManager::GetPlayerPrefPowerUpKey(PowerUpType type) {
    return std::string("PowerUp").append(EnumName(type));
}

std::string_view PowerUpsManager::GetPowerUpDataJson(PowerUpType type) {
    switch (type) {
        case PowerUpType::Freeze: return Config().FreezeConfigurationJson;
        case PowerUpType::RubberDuck: return Config().RubberDuckConfigurationJson;
        case PowerUpType::Shock: return Config().ShockConfigurationJson;
        case PowerUpType::Giant: return Config().GiantConfigurationJson;
        case PowerUpType::Ghost: return Config().GhostConfigurationJson;
        case PowerUpType::Magnet: return Config().MagnetConfigurationJson;
        case PowerUpType::Wave: return Config().WaveConfigurationJson;
        case PowerUpType::Shark: return Config().SharkConfigurationJson;
        default: return {};
    }
}

// Levels.

bool PowerUpsManager::IsPowerUpInitiallyUnlocked(const PowerUpSettings& settings) {
    if (!settings.data) return false;
    if (!IsGaugeAbConfigured()) return settings.data->IsInitiallyUnlocked;
    return std::ranges::count(Config().GaugeInitiallyUnlockedPowerUpTypes, int(settings.type)) > 0;
}

bool PowerUpsManager::IsPowerUpV2Locked(PowerUpType type) const {
    return !EffectsOf(type) || !Preferences::Has(GetPlayerPrefPowerUpKey(type));
}

PowerUpsManager::Types PowerUpsManager::GetUnlockedPowerUps() const {
    Types types;
    for (const PowerUpSettings& settings : powerUpsV2Configuration->powerUpSettings)
        if (IsRealPowerUp(settings.type) && !IsPowerUpV2Locked(settings.type)) types.push_back(settings.type);
    return types;
}

int PowerUpsManager::GetPowerUpV2MaxLevel(PowerUpType type) const {
    const std::vector<float>* const effects = EffectsOf(type);
    return effects ? int(effects->size()) - 1 : 0;
}

int PowerUpsManager::GetPowerUpV2CurrentLevel(PowerUpType type) const {
    return Min(Preferences::GetInt(GetPlayerPrefPowerUpKey(type)), GetPowerUpV2MaxLevel(type));
}

float PowerUpsManager::GetPowerUpCurrentLevelTotalEffect(PowerUpType type) const {
    const std::vector<float>* const effects = EffectsOf(type);
    const int level = GetPowerUpV2CurrentLevel(type);
    return effects && level >= 0 ? std::accumulate(effects->begin(), effects->begin() + level + 1, 0.0f) : 0;
}

float PowerUpsManager::GetPowerUpCurrentLevelAddedEffect(PowerUpType type) const {
    const std::vector<float>* const effects = EffectsOf(type);
    const int level = GetPowerUpV2CurrentLevel(type);
    return effects && level >= 0 ? (*effects)[size_t(level)] : 0;
}

float PowerUpsManager::GetPowerUpEffectValue(PowerUpType type) const {
    constexpr float Unlimited = 9999;
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    const bool isUnlimited =
        definition && definition->unlimitedInSlingshot && LevelManager::CurrentMode() == LevelMode::Slingshot;
    return isUnlimited ? Unlimited : GetPowerUpCurrentLevelTotalEffect(type);
}

float PowerUpsManager::GetSharkDuration() const {
    const PowerTiersSession* const race = PowerTiersRuntime::ActiveSession();
    return race ? race->SharkDuration() : GetPowerUpCurrentLevelTotalEffect(PowerUpType::Shark);
}

// Texts.

std::string PowerUpsManager::GetPowerUpTranslationKeyByType(PowerUpType type) const {
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    return definition ? definition->nameLocKey : "";
}

std::string PowerUpsManager::GetPowerUpName(PowerUpType type) const {
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    const std::string name =
        definition ? Localization::TranslationOr(definition->nameLocKey, definition->fallbackName) : "";
    return name.empty() ? std::string(EnumName(type)) : name;
}

std::string PowerUpsManager::GetPowerUpDescription(PowerUpType type) const {
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    if (!definition) return {};
    return PowerUpTextFormatter::Description(definition, Localization::GetTranslation(definition->descriptionLocKey),
                                             GetPowerUpEffectValue(type));
}

std::string PowerUpsManager::GetUpgradeUnitText(PowerUpType type) const {
    const Ref<PowerUpDefinition> definition = GetPowerUpDefinition(type);
    const bool hasKey = definition && !definition->upgradeUnitLocKey.empty();
    return PowerUpTextFormatter::UpgradeUnit(definition,
                                             hasKey ? Localization::GetTranslation(definition->upgradeUnitLocKey) : "");
}

void PowerUpsManager::ReportMission(MissionsType mission, PowerUpType type) const {
    MissionsReportController::ReportMission(mission, {{MissionsReportParamType::PowerUp_Name, GetPowerUpName(type)}});
}
}  // namespace flumeway
