// The presents that ride on the slide, and what is in them. The track decides when they come.
#pragma once

#include "engine/async/Routine.h"
#include "game/features/powerups/PowerUpDraw.h"
#include "game/features/powerups/PowerUpLevels.h"

namespace flumeway {

class PowerupController;

class PowerUpPickups {
public:
    static constexpr int PowerupPoolPrewarm = 2;
    static constexpr std::string_view FtueForcedSharkPowerUpKey = "FtueForcedSharkPowerUp";

    explicit PowerUpPickups(const PowerUpLevels& levels) : levels(levels) {}

    engine::Ref<engine::SceneObject> PowerupPrefab;           // with a PowerupController
    engine::Vector2 PowerupSpawnTimerSeconds{6, 10};          // shortest and longest wait for the next
    std::vector<engine::Ref<PowerupController>> allPowerups;  // on the track, oldest first
    bool canSpawnPowerup = true;

    void PrewarmPowerupPool();
    PowerupController& SpawnPooledPowerup(engine::SceneObject& parent);      // the caller starts and lists it
    engine::Routine SpawnPowerUps(engine::Ref<engine::SceneObject> parent);  // by the frame clock, until it is stopped
    void SpawnStaticPowerups();
    void CleanPowerUps();
    float FurthestPowerupDistance() const;  // along the track; 0 without any
    float LastPowerupDistance() const;      // of the one that came last

    // What is in one. None, where no type is unlocked.
    PowerUpType GetPowerUpOnCollection();
    static bool HasForcedFtueSharkPowerUp();  // a new player's first pickup is the shark
    static void MarkFtueForcedSharkPowerUp();
    static bool ShouldForceFtueShark();
    // Never the same twice. Without a stream by the engine's chance.
    PowerUpType GetRandomPowerUpV2(int raceStream = -1);
    std::string GetRandomUnlockedPowerUpV2Name();  // for a mission; empty where none is unlocked

protected:
    void ResetRaceDraws() { draw.Reset(); }  // a race never begins with the catalogue's first

private:
    const PowerUpLevels& levels;
    PowerUpDraw draw;
};

}  // namespace flumeway
