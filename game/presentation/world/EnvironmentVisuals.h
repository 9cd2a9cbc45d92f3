// The time of day of a race. Who plays the beach cup once more gets its first race by day, the second at sunset, all
// later ones at night. Everywhere else a world looks as it is authored (LEGACY).
#pragma once

#include "engine/data/DataAsset.h"

namespace flumeway {

struct NewFTUERemoteConfig;

enum class EEnvironmentVisualProfile { LEGACY = 0, DAY = 1, SUNSET = 2, NIGHT = 3 };
ENUM_NAMES(EEnvironmentVisualProfile, LEGACY, DAY, SUNSET, NIGHT)

struct EnvironmentVisualProfileResolver {
    using Profile = EEnvironmentVisualProfile;
    static constexpr int BEACH_CUP_INDEX = 0, FIRST_CUP_NUMBER = 1, SUNSET_RACE_NUMBER = 2, NIGHT_RACE_NUMBER = 3;
    static constexpr const char* UNKNOWN_LEVEL_MODE = "none";

    static Profile ResolveProfile();
    static Profile ResolveProgressiveProfile(int raceNumber);          // of the cup, from 1
    static std::string ResolveSkyboxAddressOverride(Profile profile);  // empty: the world's own
    static std::string ResolveSkyboxAddressOverride() { return ResolveSkyboxAddressOverride(ResolveProfile()); }
    static bool IsExperimentEnabled() { return GetValidatedConfig() != nullptr; }
    // Null, with the reason, where the player has none or is too new to it. Its own switch is not asked.
    static const NewFTUERemoteConfig* GetValidatedConfig(std::string* reason = nullptr);
    static bool IsProfileCupRace();
    static bool IsLoopedBeachCup();
    static int GetCurrentCupRaceNumber();  // 0 without a cup
    static std::string BuildContextSnapshot();
};

struct EnvironmentVisualProfileSettings {
    bool isAuthored = false;
    std::string previewSkyboxKey;
    engine::Color mainLightColor = engine::Color::White();
    float mainLightIntensity = 1;
    static const engine::FieldTable& Fields();
};

class EnvironmentVisualProfileLibrary : public engine::DataAsset {
    OBJECT_TYPE(EnvironmentVisualProfileLibrary, engine::DataAsset)

public:
    EnvironmentVisualProfileSettings _day, _sunset, _night;

    EnvironmentVisualProfileSettings* GetSettings(EEnvironmentVisualProfile profile);  // null for LEGACY
    bool IsAuthored(EEnvironmentVisualProfile profile);
    bool TrySaveMainLight(EEnvironmentVisualProfile profile, engine::Color color, float intensity);  // for this run
};

// Tells each thing once a run.
struct EnvironmentVisualDiagnostics {
    static constexpr const char* REASON_NO_REMOTE_CONFIG = "no_remote_config";
    static constexpr const char* REASON_BELOW_FIRST_APPEARANCE = "below_first_appearance";
    static constexpr const char* REASON_NOT_PROFILE_CUP_RACE = "not_cup1_normal_race";
    static constexpr const char* REASON_RESOLVED = "resolved";
    static constexpr const char* TAG = "[EnvVisual] ";
    static constexpr const char* NO_ADDRESS = "<none>";

    static void ReportProfile(EEnvironmentVisualProfile profile, std::string_view reason,
                              std::string_view contextSnapshot);
    static void ReportSkyboxLoad(std::string_view worldId, std::string_view skyboxAddress, bool isLoaded);
    static void ReportFinishIslandFallback(std::string_view baseAddress, std::string_view candidateAddress);
    static std::string_view Describe(std::string_view address) { return address.empty() ? NO_ADDRESS : address; }
    static void LogOnce(const std::string& message);
};

}  // namespace flumeway
