// What the skyline cup changes about a race.
#pragma once

#include <cstdint>
#include <string>

namespace flumeway {

class SceneManager;

struct SkylineCityDirector {
    static std::string ResolveWorldId(std::string_view worldId);  // of the cup, or of its skyline race
    static void OnTrackComplete(SceneManager& track);
};

struct SkylineCupRuntime {
    static void ResetRace();
    static uint32_t PinnedSeed();  // of the next level; 0: none
};

}  // namespace flumeway
