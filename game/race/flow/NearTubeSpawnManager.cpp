/*
 * Declares the field lists of the bounce pad and of its spawner; neither names a field to keep.
 */
#include "game/race/flow/NearTubeSpawnManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(BouncePad)
FIELDS(NearTubeSpawnManager)

std::vector<engine::Ref<engine::SceneObject>> NearTubeSpawnManager::SpawnedObjects() const { NOT_BUILT_YET(); return {}; }
void NearTubeSpawnManager::ClearTotalShortcuts() { NOT_BUILT_YET(); }

}  // namespace flumeway
