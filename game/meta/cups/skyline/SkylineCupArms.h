// The arms of the skyline experiment, who is in it, and which world it asks for.
#pragma once

#include "engine/core/Static.h"
#include "engine/data/Fields.h"

#include <span>

namespace flumeway {

enum class SkylineCupArm { None = 0, Seeds = 1, City = 2 };
enum class SkylineCupForce { RemoteConfig = 0, Off = 1, Seeds = 2, City = 3 };
ENUM_NAMES(SkylineCupForce, RemoteConfig, Off, Seeds, City)

struct SkylineCupArms {
    static constexpr const char* SeedsName = "seeds";
    static constexpr const char* CityName = "city";

    static SkylineCupArm Resolve(SkylineCupForce force, bool isEnabled, bool pinnedSeedsEnabled, bool cityEnabled);
    static const char* ToAnalyticsName(SkylineCupArm arm);  // null for None
};

struct SkylineCupDebug {
    static constexpr int NoDetailOverride = -1;

    inline static engine::Static<SkylineCupForce> Force{SkylineCupForce::RemoteConfig};
    inline static engine::Static<int> ForcedDetail{NoDetailOverride};

    static void Reset() {}  // what a tool has forced holds for the whole run
};

// Who entered the first cup fresh stays in the experiment for good.
struct SkylineLatchStore {
    static constexpr const char* Key = "SkylineCup_Latched";

    static bool IsLatched();
    static void Latch();
    static void Clear();
};

// Why a race did not get what its arm offers.
struct SkylineSkipReasons {
    static constexpr const char* None = "none";
    static constexpr const char* LateAssignment = "late_assignment";
    static constexpr const char* Areas = "areas";
    static constexpr const char* ConfigGuardPrefix = "config_guard:";
    static constexpr const char* TrackMismatch = "track_mismatch";
    static constexpr const char* LoadFailed = "load_failed";
    static constexpr const char* LoadLate = "load_late";
};

// A feature that changes the track or its pool: no city fits while it is on.
struct SkylineGuard {
    std::string_view name;
    bool isTripped = false;
};

struct SkylineWorldGate {
    static constexpr const char* CityWorldId = "00_skyline";
    static constexpr const char* DeckWorldId = "00_skyline_deck";  // behind the menu that follows the cup

    static bool IsSkylineWorld(std::string_view id) { return id == CityWorldId || id == DeckWorldId; }
    // The reason is empty unless a guard refuses.
    static bool UseCityWorld(SkylineCupArm arm, bool isPinned, std::span<const SkylineGuard> guards,
                             std::string& skipReason);
    static bool UseDeckWorld(SkylineCupArm arm, bool isLatched, int cupNumber, std::string_view worldId,
                             std::string_view cupOneWorldId);
};

}  // namespace flumeway
