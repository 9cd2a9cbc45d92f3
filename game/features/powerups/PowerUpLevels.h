// Which power-ups the player has, how strong they are, and what they are
// called. A type without a stored level is locked, and reads as level 0.
#pragma once

#include "game/features/powerups/PowerUpsConfiguration.h"

namespace flumeway {

enum class MissionsType;

class PowerUpLevels {
public:
    using Types = std::vector<PowerUpType>;

    engine::Ref<PowerUpsConfiguration> powerUpsV2Configuration;  // the catalogue

    void PrepareLevels();  // once a launch: takes over the remote tables, and unlocks what everybody has

    // The catalogue.
    const PowerUpSettings* GetPowerUpSettings(PowerUpType type) const;  // null where it has none
    engine::Ref<PowerUpDefinition> GetPowerUpDefinition(PowerUpType type) const;
    static std::string GetPlayerPrefPowerUpKey(PowerUpType type);
    static std::string_view GetPowerUpDataJson(PowerUpType type);  // of the remote configuration
    static bool IsPowerUpInitiallyUnlocked(const PowerUpSettings& settings);

    // Levels.
    bool IsPowerUpV2Locked(PowerUpType type) const;
    Types GetUnlockedPowerUps() const;  // in the catalogue's order
    int GetPowerUpV2MaxLevel(PowerUpType type) const;
    int GetPowerUpV2CurrentLevel(PowerUpType type) const;
    float GetPowerUpCurrentLevelTotalEffect(PowerUpType type) const;
    float GetPowerUpCurrentLevelAddedEffect(PowerUpType type) const;
    float GetPowerUpEffectValue(PowerUpType type) const;  // some never end in the slingshot mode

    // What they come to: seconds, but for the ducks.
    float GetFreezeTime() const { return GetPowerUpCurrentLevelTotalEffect(PowerUpType::Freeze); }
    int GetRubberDuckAmount() const { return int(GetPowerUpCurrentLevelTotalEffect(PowerUpType::RubberDuck)); }
    float GetGiantTime() const { return GetPowerUpCurrentLevelTotalEffect(PowerUpType::Giant); }
    float GetElectricAmount() const { return GetPowerUpCurrentLevelTotalEffect(PowerUpType::Shock); }
    float GetGhostDuration() const { return GetPowerUpCurrentLevelTotalEffect(PowerUpType::Ghost); }
    float GetMagnetDuration() const { return GetPowerUpEffectValue(PowerUpType::Magnet); }
    float GetWaveDuration() const { return GetPowerUpCurrentLevelTotalEffect(PowerUpType::Wave); }
    float GetSharkDuration() const;

    // Texts.
    std::string GetPowerUpTranslationKeyByType(PowerUpType type) const;
    std::string GetPowerUpName(PowerUpType type) const;
    std::string GetPowerUpDescription(PowerUpType type) const;
    std::string GetUpgradeUnitText(PowerUpType type) const;
    void ReportMission(MissionsType mission, PowerUpType type) const;  // missions know it by its name

private:
    const std::vector<float>* EffectsOf(PowerUpType type) const;  // null without data
};

}  // namespace flumeway
