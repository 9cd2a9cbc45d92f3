/*
 * Lays arches of coins and gems, and a line of turning blades, over the stretch between the
 * launcher and a point levelLength ahead of it. Both managers take their counts from the config,
 * add the extras for the difficulty and place what they spawn under the launcher's parent. Each
 * keeps references to its own things, and a new load first destroys the last set, even when the
 * config then asks for none.
 */
#include "game/modes/slingshot/run/SlingshotCourse.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "game/modes/slingshot/rules/SlingshotDifficultyManager.h"
#include "game/modes/slingshot/rules/SlingshotStatsManager.h"
#include "game/modes/slingshot/run/SlingshotController.h"
#include "game/race/flow/mechanics/MovingObstacles.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/CollectableSpawnManager.h"

namespace flumeway {

using namespace engine;

Vector3 SlingshotCollectablesManager::GetRandomStartingHeight() const {
    return _slingshotController->SpawnPositionAt(
        _statsManager.GetRandomBotHeight(_difficultyManager.CurrentDifficultyLevel()));
}

void SlingshotCollectablesManager::AddCollectables(float levelLength) {
    DeleteCollectables();
    const SlingshotModeConfig& config = *_config;
    // Stopping below one row also keeps the division by rows further down from dividing by zero.
    if (!config.ShowCollectables() || config.NumCollectableRows < 1) return;
    const SceneObject& launcher = _slingshotController->Owner();
    const Vector3 end = launcher.Position() + Vector3::Forward() * levelLength;
    const int gems = config.NumGems + _difficultyManager.ExtraGems();
    const int total = config.NumCoins + _difficultyManager.ExtraCoins() + gems;
    std::vector<int> gemSlots;
    // Two draws may hit the same slot, so fewer gems than asked for can appear; coins fill the
    // other slots.
    for (int i = 0; i < gems; ++i) gemSlots.push_back(Random::Range(0, total));

    // The division drops the remainder: 20 items in 3 rows make 6 a row, 18 in all.
    const int rows = config.NumCollectableRows, perRow = total / rows;
    for (int row = 0; row < rows; ++row) {
        const Vector3 start = GetRandomStartingHeight();
        // Centres the rows on the line of flight: 3 rows with a spread of 2 lie at -2, 0 and 2.
        const float lateral = (float(row) - float(rows - 1) / 2) * config.RowSpread;
        for (int i = 0; i < perRow; ++i) {
            // Leaves the first part of the way empty and keeps off the far end: with 0.2 empty and
            // 3 items the shares are 0.4, 0.6 and 0.8.
            const float share = Clamp01(Lerp(config.InitialEmptyLevelPercentage, 1, float(i + 1) / float(perRow + 1)));
            const float up = Sin(Pi * share) * config.ArchHeight +
                             Random::Range(-config.VerticalRandomOffset, config.VerticalRandomOffset);
            const float left = lateral + Random::Range(-config.HorizontalRandomOffset, config.HorizontalRandomOffset);
            const bool isGem = std::ranges::find(gemSlots, row * perRow + i) != gemSlots.end();
            const Vector3 place = Lerp(start, end, share) + Vector3(-left, up, 0);
            SceneObject* const parent = launcher.Parent().Get();
            CollectableSpawnManager& spawner = *CollectableSpawnManager::Instance();
            _collectables.push_back(!isGem && config.Coin ? spawner.SpawnCollectable(config.Coin, place, {}, parent)
                                                          : spawner.SpawnCollectable(isGem ? CollectableType::GemsBig
                                                                                           : CollectableType::CoinsBig,
                                                                                     place, {}, parent));
        }
    }
}

void SlingshotCollectablesManager::DeleteCollectables() {
    // The list is emptied before anything is destroyed, so a second call finds nothing left to do.
    for (const Ref<CollectableController>& collectable : std::exchange(_collectables, {}))
        if (collectable) Destroy(&collectable->Owner());
}

void SlingshotObstaclesManager::LoadObstacles(float levelLength) {
    constexpr float Aside = 40, Size = 12.5f;
    DeleteObstacles();
    if (!_config->ShowObstacles()) return;
    const SceneObject& launcher = _slingshotController->Owner();
    const int count = _config->NumObstacleBlades + _difficultyManager.ExtraObstacles();
    for (int i = 0; i < count; ++i) {
        const float left = i % 2 == 0 ? 1 : -1;
        // Spaces the blades evenly with a gap at both ends: 3 blades over 200 stand at 50, 100 and
        // 150. Sides alternate, beginning on the left, and the sign of the turning speed changes
        // with them.
        const Vector3 place =
            launcher.Position() + Vector3(-Aside * left, 0, levelLength / float(count + 1) * float(i + 1));
        SceneObject& blade =
            Copy(_obstacleBladePrefab->Owner(), place, Quaternion::Euler(0, 90, 0), launcher.Parent().Get());
        blade.SetLocalScale(Vector3::One() * Size);
        _obstacles.push_back(blade.GetComponent<MovingObstacleBlades>());
        _obstacles.back()->InitializeForSlingshot(_config->ObstacleRotationSpeed * left);
    }
}

void SlingshotObstaclesManager::DeleteObstacles() {
    for (const Ref<MovingObstacleBlades>& blade : std::exchange(_obstacles, {}))
        if (blade) Destroy(&blade->Owner());
}

}  // namespace flumeway
