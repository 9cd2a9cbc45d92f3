#include "game/race/track/LevelContent.h"

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/FeatureManager.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/CustomLevelData.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

using namespace engine;

Ref<CustomLevelData> LevelContent::GetCupMappedLevelData() const {
    if (FeatureManager::Configuration().CustomCupLevels) NOT_BUILT_YET();
    return nullptr;
}

Routine LevelContent::GenerateCustomLevelAsync(Ref<CustomLevelData>) {
    NOT_BUILT_YET();
    co_return;
}

void LevelContent::SpawnManualObstacles(Ref<CustomLevelData>) { NOT_BUILT_YET(); }
void LevelContent::RestorePreservedRaceContent() { NOT_BUILT_YET(); }
void LevelContent::Clear() { HasCustomCollectables = false, _spawnRandomCollectables = true; }

void LevelContent::DestroyDetachedLevelCollectables() {
    SceneObject& host = track.Transform();
    for (int i = host.ChildCount(); i-- > 0;)
        if (host.Child(i)->GetComponent<CollectableController>()) Destroy(host.Child(i));
}

}  // namespace flumeway
