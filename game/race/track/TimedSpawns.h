// Pickups that come while a race runs: boosters and power-ups now and then, and one gem.
// When they come is drawn from the race's own streams, so that a race repeats.
#pragma once

#include "engine/async/Routine.h"
#include "engine/core/Maths.h"

#include <vector>

namespace flumeway {

class BoosterController;
class SceneManager;

class TimedSpawns {
public:
    explicit TimedSpawns(SceneManager& track) : track(track) {}

    bool IsGemSpawned = false;  // its timer runs, or it came already

    void PrewarmRaceSpawnPools();
    void StartBoosters();
    void CleanBoosters();
    void TrySpawnStaticPowerUps();
    void TrySpawnDynamicPowerUps();
    void StopSpawningPowerUps();
    void SpawnGem();
    void StopSpawningGem();

    bool CanSpawnPowerUps() const;

private:
    engine::Routine BoosterSpawnTimer();
    engine::Routine PowerUpSpawnTimer();
    engine::Routine SpawnGemCoroutine();

    SceneManager& track;
    engine::RoutineHandle boosterSpawnTimerC, spawniningPowerups, gemCoroutine;
    std::vector<engine::Ref<BoosterController>> boosters;
    bool isSpawningBoxes = false;  // the power-ups' timer was started and not stopped
};

}  // namespace flumeway
