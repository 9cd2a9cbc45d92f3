// Runs the arm City round each race: chooses the world, and shows its city only if the track is the very one that the
// city was laid out for. Any doubt hides it and leaves the reason in the race's record.
//
// Track and decor arrive in either order; once the race has started, no city appears any more.
#pragma once

#include "game/meta/cups/skyline/SkylineCupArms.h"
#include "game/meta/cups/skyline/SkylineTrackData.h"

namespace flumeway {

class CupManager;
class SceneManager;

struct SkylineCityDirector {
    static constexpr int CupOneLevels = 3;
    static constexpr float LivePoolSize = 1;
    static constexpr const char* PoolSizeGuard = "pool_size";
    static constexpr const char* LevelGenerationGuard = "level_generation";
    static constexpr const char* BraidedLanesGuard = "braided_lanes";
    static constexpr const char* DownhillBraidsGuard = "downhill_braids";
    static constexpr const char* EarlyRaceEaseGuard = "early_race_ease";
    static constexpr const char* IntertwinedGuard = "intertwined_lanes";
    static constexpr const char* CupConfigGuard = "cup_config";

    static std::string ResolveWorldId(std::string_view worldId);  // the given one, or a skyline world in its place
    static void OnTrackComplete(SceneManager& track);
    static void OnRaceStarted();  // completes the race's record

    static std::vector<SkylineGuard> Guards(const CupManager* cups);
    static std::vector<SkylineTubeRecord> CurrentTubes(const SceneManager& track);
    static int DetailLevel();
    static int LoadMilliseconds();  // of the decor; -1 without one
};

}  // namespace flumeway
