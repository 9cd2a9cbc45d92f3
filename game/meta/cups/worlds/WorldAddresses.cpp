/*
 * Turns a world's settings into the addresses to load for the current race. The finish depends on
 * the mode first and the time of day second, and falls back to the plain address where a variant
 * does not exist. The sky is overridden in one world only. WorldEnvironment loads what is resolved
 * here, and WorldManager compares the results with what is already loaded.
 */
#include "game/meta/cups/worlds/WorldAddresses.h"

#include "engine/data/Assets.h"
#include "game/presentation/world/EnvironmentVisualManager.h"
#include "game/race/track/LevelManager.h"

#include <algorithm>
#include <cctype>

namespace flumeway {

using namespace engine;

std::string FinishIslandAddressHelper::BuildVariantAddress(const std::string& baseAddress,
                                                           EEnvironmentVisualProfile profile) {
    // An empty base stays empty; with a suffix it would look like a real address and hide that
    // none was set.
    if (baseAddress.empty()) return baseAddress;
    if (profile == EEnvironmentVisualProfile::NIGHT) return baseAddress + NIGHT_ADDRESS_SUFFIX;
    return profile == EEnvironmentVisualProfile::SUNSET ? baseAddress + SUNSET_ADDRESS_SUFFIX : baseAddress;
}

std::string WorldAddresses::ResolveFinishSceneAddress(const WorldSettings& settings) {
    const Ref<LevelManager> levels = LevelManager::Registered();
    if (levels && levels->IsSlingshotMode() && Assets::ExistsAsTemplate(settings._slingshotOverrideFinishSceneAddress))
        return settings._slingshotOverrideFinishSceneAddress;
    const Ref<EnvironmentVisualManager> visuals = EnvironmentVisualManager::Registered();
    // A debug override wins over the profile that the resolver would pick for the race.
    const EEnvironmentVisualProfile profile = visuals && visuals->HasDebugOverride()
                                                  ? visuals->ActiveProfile()
                                                  : EnvironmentVisualProfileResolver::ResolveProfile();
    const std::string& base = settings._finishSceneAddress;
    const std::string variant = FinishIslandAddressHelper::BuildVariantAddress(base, profile);
    // The plain address is returned without a check that it exists; only a suffixed one is looked
    // up, and a missing one is reported before the base is used.
    if (variant == base || Assets::ExistsAsTemplate(variant)) return variant;
    EnvironmentVisualDiagnostics::ReportFinishIslandFallback(base, variant);
    return base;
}

std::string WorldAddresses::ResolveSkyboxAddress(const WorldSettings& settings) {
    if (settings._id != BEACH_WORLD_ID) return settings._skyboxAddress;
    const std::string ofRace = EnvironmentVisualProfileResolver::ResolveSkyboxAddressOverride();
    return ofRace.empty() ? settings._skyboxAddress : ofRace;
}

bool WorldAddresses::IsTemplateAddress(std::string_view islandAddress) {
    std::string lower(islandAddress);
    // The cast to unsigned char matters: std::tolower is undefined for negative values, which a
    // plain char may hold.
    std::ranges::transform(lower, lower.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
    // Case is ignored for the ending only: "Beach_Start" is a template, while "beach_FIN" is taken
    // for a scene.
    return lower.ends_with("start") || islandAddress.find("_fin") != std::string_view::npos;
}

}  // namespace flumeway
