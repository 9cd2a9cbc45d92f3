// What the skyline cup changes about a race.
#pragma once

#include <cstdint>
#include <string>

namespace engine {
class Json;
}

namespace flumeway {

class CupData;
class SceneManager;

struct SkylineCityDirector {
    static std::string ResolveWorldId(std::string_view worldId);  // of the cup, or of its skyline race
    static void OnTrackComplete(SceneManager& track);
};

struct SkylineWorldGate {
    static bool IsSkylineWorld(std::string_view id) { return id == "00_skyline" || id == "00_skyline_deck"; }
};

struct SkylineCupRuntime {
    static void ResetRace();
    static void AddRaceStartContext(engine::Json& abContext);
    static void AddRaceFinishContext(engine::Json& abContext);
    static uint32_t PinnedSeed();  // of the next level; 0: none

    // What the player sees of a cup.
    static std::string CupName(const CupData& cup, std::string liveName);
    static std::string CupWorldId(const CupData& cup);
    static std::string RouletteWorldId(std::string worldId);
};

}  // namespace flumeway
