// The power-ups, under one name. Each of its bases has one duty, and can be read and used alone:
//   PowerUpFeature    whether there are any, and how a race gives them
//   PowerUpLevels     which the player has, how strong they are, and what they are called
//   PowerUpPickups    the presents on the slide, and what is in them
//   PowerUpUpgrades   buying levels
//   PowerUpWidgets    the older upgrade page
// What happens in a race is its own: the effects, and the gauge that gives one. One runs at a time, from the moment it
// is collected until the race's screen has shown it to its end. RiderPowerUps is the rider's side of it.
#pragma once

#include "game/features/powerups/PowerUpFeature.h"
#include "game/features/powerups/PowerUpGauge.h"
#include "game/features/powerups/PowerUpPickups.h"
#include "game/features/powerups/PowerUpUpgrades.h"
#include "game/features/powerups/upgrades/PowerUpWidgets.h"
#include "game/foundation/SingletonMB.h"

#include <map>

namespace engine {
class AudioSource;
}  // namespace engine

namespace flumeway {

class BotController;
class CharController;
class PlayerController;
class Powerup;
class RocketController;

class PowerUpsManager : public SingletonMB<PowerUpsManager>,
                        public PowerUpFeature,
                        public PowerUpLevels,
                        public PowerUpPickups,
                        public PowerUpUpgrades,
                        public PowerUpWidgets {
    COMPONENT_TYPE(PowerUpsManager, SingletonMB<PowerUpsManager>)

public:
    static constexpr std::string_view GaugeFtueSequenceIndexKey = "PowerUpGaugeFtueSequenceIndex";

    PowerUpsManager();
    using PowerUpFeature::IsEnabled;  // not the component's

    engine::Ref<engine::AudioSource> powerUpAudioSource;
    float MasterVolume() const { return masterVolume; }  // share of the source's authored volume
    void SetMasterVolume(float value);

    // What runs.
    bool isPowerupCollected = false;  // one does; no other is taken
    bool isShieldOn = false;          // the player is a giant
    bool isFreezed = false;           // the bots are
    bool isRocketShot = false;        // until the next collision uses it up
    bool IsAnyControllerEffectActive() const;
    bool IsAnyBoosterEffectActive(const PlayerController& player) const;

    // Its start. RiderPowerUps calls these, and the effects themselves.
    bool HasPowerUpController(PowerUpType type) const { return bool(GetControllerPrefab(type)); }
    void StartPowerUp(PowerUpType type, CharController& owner);
    void StartRocketPowerUp(CharController& shooter, engine::Ref<BotController> target, int duckIndex);
    void ShieldSpawn(CharController& rider);
    void EnableShield();
    void StartMagnetPowerUp(bool immediate);
    void Freeze();
    // Shows it; the effect then waits for PowerUpView::EffectDelay.
    void ActivateRoulette(PowerUpType type, float seconds);

    // Its end.
    void ReleasePowerUp();  // its display is over: the next may come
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

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;

private:
    engine::Ref<engine::SceneObject> GetControllerPrefab(PowerUpType type) const;
    engine::Ref<Powerup> GetOrCreateController(PowerUpType type);
    engine::Ref<RocketController> TakeIdleDuck();
    engine::Routine ShieldTimer();
    engine::Routine FreezeTimer();
    void EndFreezeAndShield();

    void OnRaceStartGauge();
    void UnsubscribePerfectLanding();
    void OnLongFlyGauge() { TryChargeGauge(Config().GaugePointsLongFly); }
    void OnPerfectLandingGauge() { TryChargeGauge(Config().GaugePointsPerfectLanding); }
    void OnPlayerKillGauge(int, engine::Ref<CharController>) { TryChargeGauge(Config().GaugePointsBotKill); }
    static bool TryGetGaugeFtuePowerUp(PowerUpType& type);

    std::map<PowerUpType, engine::Ref<Powerup>> controllerInstances;  // made at their first use
    std::vector<engine::Ref<RocketController>> ducks;                 // in flight or idle
    std::vector<engine::Ref<Powerup>> EnabledPowerups;
    engine::RoutineHandle freezeTimer;
    engine::RoutineHandle shieldTimer;
    bool isGaugePendingFromFtueSequence = false;
    std::optional<float> internalVolume;  // as authored
    float masterVolume = 0.75f;
};

}  // namespace flumeway
