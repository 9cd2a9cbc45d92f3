// The power-ups of a race.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class PowerUpsManager : public SingletonMB<PowerUpsManager> {
    COMPONENT_TYPE(PowerUpsManager, SingletonMB<PowerUpsManager>)

public:
    std::string GetRandomUnlockedPowerUpV2Name();
    std::string GetUpgradablePowerUpV2(int wantedUpgrades, bool isGenericParameter) const;
    bool isShieldOn = false;    // of the player
    bool isFreezed = false;     // the bots
    bool isRocketShot = false;  // a rocket is on its way
    bool canSpawnPowerup = false;
    engine::Vector2 PowerupSpawnTimerSeconds{6, 10};  // between two of them

    static bool IsEnabled();
    static bool IsStaticSpawningEnabled();   // all of them lie there from the countdown on
    static bool IsGaugeActivationEnabled();  // they come from the gauge, none lie on the slide
    void CleanPowerUps();                    // removes those of the race
    void ResetPowerups();                    // ends their effects
    void PrewarmPowerupPool();
    void SpawnStaticPowerups();
    void SpawnPooledPowerup(engine::SceneObject& parent);  // somewhere ahead of the player
    float FurthestPowerupDistance() const;                 // along the track; 0 without any
    float LastPowerupDistance() const;                     // of the one that came last
};

}  // namespace flumeway
