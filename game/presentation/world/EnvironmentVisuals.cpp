/*
 * Decides which time of day a race gets, holds the authored light for each, and logs the
 * decisions. ResolveProfile passes through gates in turn: a remote record, a high enough level, a
 * normal race in a repeated beach cup, and then the race's number. A gate that fails leaves LEGACY
 * and a reason for the log. ResolveSkyboxAddressOverride asks only for the record and the level,
 * so it also answers for a profile that is not in force. The reports share one set of messages,
 * which keeps repeated calls from filling the log.
 */
#include "game/presentation/world/EnvironmentVisuals.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/track/LevelManager.h"

#include <set>

namespace flumeway {

using namespace engine;

FIELDS(EnvironmentVisualProfileSettings, isAuthored, previewSkyboxKey, mainLightColor, mainLightIntensity)
FIELDS(EnvironmentVisualProfileLibrary, _day, _sunset, _night)

namespace {
Static<std::set<std::string>> REPORTED_MESSAGES;
}

const NewFTUERemoteConfig* EnvironmentVisualProfileResolver::GetValidatedConfig(std::string* reason) {
    std::string ignored;
    // Lets the code below write a reason even when the caller passed no string.
    std::string& why = reason ? *reason : ignored;
    // Each reason is set before its test, so an early return leaves the one that fits.
    why = EnvironmentVisualDiagnostics::REASON_NO_REMOTE_CONFIG;
    if (!FeatureManager::HasConfiguration() || !FeatureManager::Configuration().NewFTUEConfig.Record()) return nullptr;
    const NewFTUERemoteConfig& record = FeatureManager::Configuration().NewFTUEConfig.Config();
    why = EnvironmentVisualDiagnostics::REASON_BELOW_FIRST_APPEARANCE;
    // The first appearance itself is included: with a value of 10, level 9 gets null and level 10
    // the record.
    if (FeatureManager::CurrentLevel() < record.FirstTimeAppearance) return nullptr;
    why = EnvironmentVisualDiagnostics::REASON_RESOLVED;
    return &record;
}

bool EnvironmentVisualProfileResolver::IsLoopedBeachCup() {
    const std::optional<RaceInCups>& race = RaceInCups::Current();
    // The index alone cannot tell a repeat from the first time, hence the cup number: index 0 with
    // number 1 is false, index 0 with number 6 is true.
    return race && race->cupIndex == BEACH_CUP_INDEX && race->cupNumber > FIRST_CUP_NUMBER;
}

bool EnvironmentVisualProfileResolver::IsProfileCupRace() {
    return IsLoopedBeachCup() && LevelManager::HasNormalLevel();
}

int EnvironmentVisualProfileResolver::GetCurrentCupRaceNumber() {
    const std::optional<RaceInCups>& race = RaceInCups::Current();
    return race ? race->raceInCup : 0;
}

EEnvironmentVisualProfile EnvironmentVisualProfileResolver::ResolveProgressiveProfile(int raceNumber) {
    // Races 0 and 1 give DAY, 2 gives SUNSET, 3 and above give NIGHT.
    if (raceNumber >= NIGHT_RACE_NUMBER) return Profile::NIGHT;
    return raceNumber == SUNSET_RACE_NUMBER ? Profile::SUNSET : Profile::DAY;
}

EEnvironmentVisualProfile EnvironmentVisualProfileResolver::ResolveProfile() {
    std::string reason;
    Profile profile = Profile::LEGACY;
    if (GetValidatedConfig(&reason)) {
        // The reason is already "resolved" here and is replaced only when the race does not
        // qualify; the profile then stays LEGACY.
        if (IsProfileCupRace()) profile = ResolveProgressiveProfile(GetCurrentCupRaceNumber());
        else reason = EnvironmentVisualDiagnostics::REASON_NOT_PROFILE_CUP_RACE;
    }
    // The snapshot is built on each call, but since it contains cup, race and level, a line is
    // logged again only when one of its parts has changed.
    EnvironmentVisualDiagnostics::ReportProfile(profile, reason, BuildContextSnapshot());
    return profile;
}

std::string EnvironmentVisualProfileResolver::ResolveSkyboxAddressOverride(Profile profile) {
    const NewFTUERemoteConfig* const record = GetValidatedConfig();
    // An empty string also comes back for DAY and LEGACY, and it means that the world keeps its
    // own sky.
    if (!record) return {};
    if (profile == Profile::NIGHT) return record->GetNightSkyboxAddress();
    return profile == Profile::SUNSET ? record->GetSunsetSkyboxAddress() : std::string();
}

std::string EnvironmentVisualProfileResolver::BuildContextSnapshot() {
    const std::optional<RaceInCups>& race = RaceInCups::Current();
    const Ref<LevelManager> levels = LevelManager::Registered();
    const std::string place =
        Format("cup={0} race={1} mode={2} level={3}", race ? race->cupNumber : 0, GetCurrentCupRaceNumber(),
               levels ? EnumName(levels->Mode) : UNKNOWN_LEVEL_MODE, FeatureManager::CurrentLevel());
    // Looks at the record itself and not at GetValidatedConfig, so that a player below the first
    // appearance still has that threshold in the log.
    if (!FeatureManager::HasConfiguration() || !FeatureManager::Configuration().NewFTUEConfig.Record())
        return place + " config=null";
    const NewFTUERemoteConfig& record = FeatureManager::Configuration().NewFTUEConfig.Config();
    return place + Format(" firstAppearance={0} sunset={1} night={2}", record.FirstTimeAppearance,
                          record.GetSunsetSkyboxAddress(), record.GetNightSkyboxAddress());
}

// Points into the asset itself, so writing through the result changes the library.
EnvironmentVisualProfileSettings* EnvironmentVisualProfileLibrary::GetSettings(EEnvironmentVisualProfile profile) {
    switch (profile) {
        case EEnvironmentVisualProfile::DAY: return &_day;
        case EEnvironmentVisualProfile::SUNSET: return &_sunset;
        case EEnvironmentVisualProfile::NIGHT: return &_night;
        default: return nullptr;
    }
}

bool EnvironmentVisualProfileLibrary::IsAuthored(EEnvironmentVisualProfile profile) {
    const EnvironmentVisualProfileSettings* const settings = GetSettings(profile);
    return settings && settings->isAuthored;
}

bool EnvironmentVisualProfileLibrary::TrySaveMainLight(EEnvironmentVisualProfile profile, Color color,
                                                       float intensity) {
    EnvironmentVisualProfileSettings* const settings = GetSettings(profile);
    if (!settings) return false;
    settings->mainLightColor = color;
    settings->mainLightIntensity = intensity;
    // From now on IsAuthored holds, so ApplyLighting will use this light even for a profile that
    // had none.
    settings->isAuthored = true;
    return true;
}

void EnvironmentVisualDiagnostics::ReportProfile(EEnvironmentVisualProfile profile, std::string_view reason,
                                                 std::string_view contextSnapshot) {
    LogOnce(Format("{0}profile={1} reason={2} {3}", TAG, EnumName(profile), reason, contextSnapshot));
}
void EnvironmentVisualDiagnostics::ReportSkyboxLoad(std::string_view worldId, std::string_view skyboxAddress,
                                                    bool isLoaded) {
    LogOnce(Format("{0}skybox {1} world={2} address={3}", TAG, isLoaded ? "loaded" : "NOT LOADED", worldId,
                   Describe(skyboxAddress)));
}
void EnvironmentVisualDiagnostics::ReportFinishIslandFallback(std::string_view baseAddress,
                                                              std::string_view candidateAddress) {
    LogOnce(Format("{0}finish island {1} is not in the catalog, falling back to {2}", TAG, Describe(candidateAddress),
                   Describe(baseAddress)));
}
void EnvironmentVisualDiagnostics::LogOnce(const std::string& message) {
    // The insertion fails for a message already known, which is then skipped. The text goes in as
    // an argument, so braces in an address are not read as placeholders.
    if (REPORTED_MESSAGES->insert(message).second) Log::Warning("{0}", message);
}

}  // namespace flumeway
