// Follows new players through the authored levels of the first cup: how often each is tried, where players fall, and
// how long they take. Time between a fall and the revival doesn't count.
#pragma once

#include "engine/core/Object.h"

#include <string>

namespace flumeway {

class TubeSceneController;

struct FtueLevelAnalyticsTracker {
    using Tube = engine::Ref<TubeSceneController>;

    static void Init();  // with the game

    // The generator tells which level it builds.
    static void OnCustomLevelLoaded(const std::string& levelId);
    static void OnCustomLevelCleared();  // no authored one

    // The race tells what happens.
    static bool IsActive();
    static void RecordPlayerJump(Tube from, bool isAutomatic);  // automatic: not the player's choice
    static void TryTrackJumpDeath();
    static void OnPlayerRevived();
    static void TryTrackLevelComplete();
};

}  // namespace flumeway
