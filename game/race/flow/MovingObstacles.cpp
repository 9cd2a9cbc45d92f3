/*
 * Picks which blades stand on the slide and which way they turn.
 */
#include "game/race/flow/MovingObstacles.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"

namespace flumeway {

using namespace engine;

FIELDS(MovingObstacleConfiguration, obstaclePrefabs, _spawnChance, _rotationSpeed)
FIELDS(MovingObstacleBlades)

Ref<SceneObject> MovingObstacleConfiguration::GetObstaclePrefab() const {
    // Needs at least one prefab in the list.
    return obstaclePrefabs[size_t(Random::Range(0, int(obstaclePrefabs.size())))];
}
// Flips before it returns, so the first call gives -1, the next 1.
int MovingObstacleConfiguration::GetRotationDirection() { return direction = -direction; }

void MovingObstacleBlades::Initialize(float) { NOT_BUILT_YET(); }

}  // namespace flumeway
