// The power-ups: which the player has and how strong they are, the pickups and the gauge that give one in a race, and
// the effects that then run. One runs at a time: from the moment it is collected until the race's screen has shown it
// to its end. RiderPowerUps is the rider's side of it.
//
// The .cpp files are named for what they hold: levels in the plain one, then Race, Gauge and Upgrades.
#pragma once

#include "engine/async/Routine.h"
#include "game/features/powerups/PowerUpGauge.h"
#include "game/features/powerups/PowerUpsConfiguration.h"
#include "game/foundation/CurrencyType.h"
#include "game/foundation/SingletonMB.h"
#include "game/foundation/records/PowerRecords.h"

#include <map>

namespace engine {
class AudioSource;
}  // namespace engine

namespace flumeway {

class BotController;
class CharController;
class PlayerController;
class Powerup;
class PowerupController;
class PowerUpWidget;
class RocketController;

enum class MissionsType;

class PowerUpsManager : public SingletonMB<PowerUpsManager> {
    COMPONENT_TYPE(PowerUpsManager, SingletonMB<PowerUpsManager>)

public:
    using Types = std::vector<PowerUpType>;
    struct PowerUpStruc {
        PowerUpType PowerUp{};
        static const engine::FieldTable& Fields();
    };
    static constexpr int PowerupPoolPrewarm = 2;
    static constexpr std::string_view PurchaseCountKey = "PowerUpPurchaseCount";
    static constexpr std::string_view GaugeFtueSequenceIndexKey = "PowerUpGaugeFtueSequenceIndex";
    static constexpr std::string_view FtueForcedSharkPowerUpKey = "FtueForcedSharkPowerUp";

    engine::Ref<PowerUpsConfiguration> powerUpsV2Configuration;
    engine::Ref<engine::SceneObject> PowerupPrefab;   // with a PowerupController
    engine::Vector2 PowerupSpawnTimerSeconds{6, 10};  // shortest and longest wait for the next
    std::vector<PowerUpStruc> PowerUpShowConf;        // that GetPowerUp draws from
    engine::Ref<engine::AudioSource> powerUpAudioSource;

    float MasterVolume() const { return masterVolume; }  // share of the source's authored volume
    void SetMasterVolume(float value);

    static const PowerUpsRemoteConfiguration& Config();
    static bool IsEnabled();  // the player has come far enough
    static bool IsStaticSpawningEnabled() {
        return Config().SpawnStaticPowerUps;
    }  // all lie there from the countdown on
    static bool IsGaugeActivationEnabled() { return IsEnabled() && IsGaugeAbConfigured(); }  // none lie on the slide
    static bool IsGaugeAbConfigured() { return Config().GaugeActivationEnabled; }  // whatever the player's level

    // Levels. A type without a stored one is locked, and reads as level 0.
    const PowerUpSettings* GetPowerUpSettings(PowerUpType type) const;  // null where the catalogue has none
    engine::Ref<PowerUpDefinition> GetPowerUpDefinition(PowerUpType type) const;
    static std::string GetPlayerPrefPowerUpKey(PowerUpType type);
    static std::string_view GetPowerUpDataJson(PowerUpType type);  // of the remote configuration
    static bool IsPowerUpInitiallyUnlocked(const PowerUpSettings& settings);
    bool IsPowerUpV2Locked(PowerUpType type) const;
    Types GetUnlockedPowerUps() const;  // in the catalogue's order
    int GetPowerUpV2MaxLevel(PowerUpType type) const;
    int GetPowerUpV2CurrentLevel(PowerUpType type) const;
    float GetPowerUpCurrentLevelTotalEffect(PowerUpType type) const;
    float GetPowerUpCurrentLevelAddedEffect(PowerUpType type) const;
    float GetPowerUpEffectValue(PowerUpType type) const;  // some never end in the slingshot mode
    std::string GetPowerUpTranslationKeyByType(PowerUpType type) const;
    std::string GetPowerUpName(PowerUpType type) const;
    std::string GetPowerUpDescription(PowerUpType type) const;
    std::string GetUpgradeUnitText(PowerUpType type) const;
    void ReportMission(MissionsType mission, PowerUpType type) const;

    // Seconds, but for the ducks.
    float GetFreezeTime() const { return GetPowerUpCurrentLevelTotalEffect(PowerUpType::Freeze); }
    int GetRubberDuckAmount() const { return int(GetPowerUpCurrentLevelTotalEffect(PowerUpType::RubberDuck)); }
    float GetGiantTime() const { return GetPowerUpCurrentLevelTotalEffect(PowerUpType::Giant); }
    float GetElectricAmount() const { return GetPowerUpCurrentLevelTotalEffect(PowerUpType::Shock); }
    float GetGhostDuration() const { return GetPowerUpCurrentLevelTotalEffect(PowerUpType::Ghost); }
    float GetMagnetDuration() const { return GetPowerUpEffectValue(PowerUpType::Magnet); }
    float GetWaveDuration() const { return GetPowerUpCurrentLevelTotalEffect(PowerUpType::Wave); }
    float GetSharkDuration() const;

    // Pickups. The track decides when they come.
    std::vector<engine::Ref<PowerupController>> allPowerups;  // on the track, oldest first
    bool canSpawnPowerup = true;
    void PrewarmPowerupPool();
    PowerupController& SpawnPooledPowerup(engine::SceneObject& parent);      // the caller starts and lists it
    engine::Routine SpawnPowerUps(engine::Ref<engine::SceneObject> parent);  // by the frame clock, until it is stopped
    void SpawnStaticPowerups();
    void CleanPowerUps();
    float FurthestPowerupDistance() const;  // along the track; 0 without any
    float LastPowerupDistance() const;      // of the one that came last

    // Which one it is. None, where no type is unlocked.
    PowerUpType GetPowerUpOnCollection();
    static bool HasForcedFtueSharkPowerUp();  // a new player's first pickup is the shark
    static void MarkFtueForcedSharkPowerUp();
    static bool ShouldForceFtueShark();
    PowerUpType GetRandomPowerUpV2(
        int raceStream = -1);  // never the same twice; without a stream by the engine's chance
    PowerUpType GetPowerUp();  // by the older page's widgets

    // Effects.
    bool isPowerupCollected = false;  // one runs; no other is taken
    bool isShieldOn = false;          // the player is a giant
    bool isFreezed = false;           // the bots are
    bool isRocketShot = false;        // until the next collision uses it up
    bool HasPowerUpController(PowerUpType type) const { return bool(GetControllerPrefab(type)); }
    void StartPowerUp(PowerUpType type, CharController& owner);
    void StartRocketPowerUp(CharController& shooter, engine::Ref<BotController> target, int duckIndex);
    void ShieldSpawn(CharController& rider);
    void EnableShield();
    void StartMagnetPowerUp(bool immediate);
    void Freeze();
    void ActivateRoulette(PowerUpType type,
                          float seconds);  // shows it; the effect then waits for PowerUpView::EffectDelay
    void ReleasePowerUp();                 // its display is over: the next may come
    bool IsAnyControllerEffectActive() const;
    void DisableAllPowerUps();
    void ResetPowerups();  // for a new track

    // The gauge.
    PowerUpGauge Gauge;
    PowerUpType GaugePendingPowerUp = PowerUpType::None;  // that the full gauge will give
    bool CanChargeGauge() const;
    void TryChargeGauge(int points);
    bool CanActivateGaugePowerUp() const;
    bool TryActivateGaugePowerUp();
    PowerUpType EnsureGaugePendingPowerUp();
    void ClearGaugePendingPowerUp();
    bool IsAnyBoosterEffectActive(const PlayerController& player) const;

    // Upgrades. The player pays, chance picks the type.
    engine::Event<PowerUpType> PowerUpV2Upgrade;  // it gained a level, or was unlocked
    engine::Event<> PowerUpsV2RandomSelectionStart;
    engine::Event<> AllPowerUpsV2Reset;
    static CurrencyType UpgradeCurrency();  // coins, gems or a video
    static int GetPowerUpV2UpgradeCostCoins();
    static int GetPowerUpV2UpgradeCostGems();
    static int UpgradeCost();  // in that currency
    static bool HasEnoughCurrencyToBuyUpgrade();
    bool CanBuyUpgrade() const { return !AreAllPowerUpsV2MaxedOut() && HasEnoughCurrencyToBuyUpgrade(); }
    static bool TryPayForUpgrade();  // UpgradeRandomPowerUpLevel must follow in the same call
    static int OweUpgradeXp();       // its entry among the owed rewards; 0 where upgrades give none
    void GetLockedAndUnlockedUpgradablePowerUps(Types& locked, Types& unlocked) const;
    bool AreAllPowerUpsV2MaxedOut() const;
    PowerUpType UpgradeRandomPowerUpLevel(PowerUpType excluded);  // None where all are at their maximum
    void UpgradePowerUpV2(PowerUpType type);
    void ResetAllPowerUpsV2ForFreeContent();
    void ResetAllPowerUpsV2();
    void MaxOutAllPowerUpsV2();

    // Names for missions; empty where none fits.
    std::string GetRandomUnlockedPowerUpV2Name();
    std::string GetUpgradablePowerUpV2(int wantedUpgrades, bool isGenericParameter) const;
    std::string GetRandomPowerUp() const;  // these two by the older page's widgets
    std::string GetUpgradablePowerUp(int wantedUpgrades, bool isGenericParameter) const;

    // The widgets of the older page, while they are enabled.
    void RegisterPowerUpWidget(engine::Ref<PowerUpWidget> widget);
    void UnregisterPowerUpWidget(engine::Ref<PowerUpWidget> widget) { std::erase(powerUpWidgets, widget); }
    void RefreshAllPowerUpWidgets();
    engine::Ref<PowerUpWidget> GetPowerUpWidget(PowerUpType type) const;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    const std::vector<float>* EffectsOf(PowerUpType type) const;  // null without data
    engine::Ref<engine::SceneObject> GetControllerPrefab(PowerUpType type) const;
    engine::Ref<Powerup> GetOrCreateController(PowerUpType type);
    engine::Ref<RocketController> TakeIdleDuck();
    engine::Routine ShieldTimer();
    engine::Routine FreezeTimer();
    void EndFreezeAndShield();
    void ResetRaceDraws() { previousRandomUnlockedPowerUpIndex = 0; }
    static PowerUpType DrawAnother(const Types& types, int drawn, int& previous);

    void OnRaceStartGauge();
    void OnLongFlyGauge() { TryChargeGauge(Config().GaugePointsLongFly); }
    void OnPerfectLandingGauge() { TryChargeGauge(Config().GaugePointsPerfectLanding); }
    void OnPlayerKillGauge(int, engine::Ref<CharController>) { TryChargeGauge(Config().GaugePointsBotKill); }
    void UnsubscribePerfectLanding();
    static bool TryGetGaugeFtuePowerUp(PowerUpType& type);

    bool AreFirstSecondAndThirdRiggedPowerUpsUpgradable() const;
    PowerUpType GetRiggedRandomPowerUpType(const Types& types, PowerUpType excluded) const;

    std::map<PowerUpType, engine::Ref<Powerup>> controllerInstances;  // made at their first use
    std::vector<engine::Ref<RocketController>> ducks;                 // in flight or idle
    std::vector<engine::Ref<Powerup>> EnabledPowerups;
    std::optional<float> internalVolume;  // as authored
    float masterVolume = 0.75f;
    engine::RoutineHandle freezeTimer;
    engine::RoutineHandle shieldTimer;
    int previousRandomUnlockedPowerUpIndex = 0;
    int lastPowerUpIndex = 0;
    bool isGaugePendingFromFtueSequence = false;
    PowerUpType previousRandomPowerUpType = PowerUpType::None;  // of the upgrades
    std::vector<engine::Ref<PowerUpWidget>> powerUpWidgets;
};

}  // namespace flumeway
