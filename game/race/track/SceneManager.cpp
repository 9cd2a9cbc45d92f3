#include "game/race/track/SceneManager.h"

#include "engine/core/Log.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

FIELDS(SceneManager)

const TubeList& SceneManager::Tubes() const {
    NOT_BUILT_YET();
    static const TubeList none;
    return none;
}

engine::Ref<TubeSceneController> SceneManager::FinishTube() const {
    NOT_BUILT_YET();
    return nullptr;
}

int SceneManager::LaneCount() const {
    NOT_BUILT_YET();
    return 0;
}

const TubeList* SceneManager::GetLaneSequence(int) {
    NOT_BUILT_YET();
    return nullptr;
}

bool SceneManager::IsLaneComplete(int) const {
    NOT_BUILT_YET();
    return true;
}

}  // namespace flumeway
