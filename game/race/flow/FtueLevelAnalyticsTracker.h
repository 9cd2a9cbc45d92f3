// Follows new players through their first levels.
#pragma once

#include "engine/core/Object.h"

namespace flumeway {

class TubeSceneController;

struct FtueLevelAnalyticsTracker {
    static void OnCustomLevelCleared();  // the level that is being built is no authored one
    static void RecordPlayerJump(engine::Ref<TubeSceneController> from, bool isAutomatic);  // automatic: not the player's choice
};

}  // namespace flumeway
