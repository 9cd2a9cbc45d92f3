// Which of a world's pieces a race gets, by its time of day and its mode.
#pragma once

#include "game/meta/cups/worlds/WorldConfiguration.h"
#include "game/presentation/world/EnvironmentVisuals.h"

namespace flumeway {

struct FinishIslandAddressHelper {
    static constexpr const char* SUNSET_ADDRESS_SUFFIX = "_sunset";
    static constexpr const char* NIGHT_ADDRESS_SUFFIX = "_night";
    static std::string BuildVariantAddress(const std::string& baseAddress, EEnvironmentVisualProfile profile);
};

struct WorldAddresses {
    static constexpr const char* BEACH_WORLD_ID = "01_beach";  // the one whose sky follows the time of day

    static std::string ResolveFinishSceneAddress(const WorldSettings& settings);  // a variant only where it exists
    static std::string ResolveSkyboxAddress(const WorldSettings& settings);
    static const std::string& ResolveBaseSkyboxAddress(const WorldSettings& settings) {
        return settings._skyboxAddress;
    }
    static bool IsTemplateAddress(std::string_view islandAddress);  // else it is a scene's
};

}  // namespace flumeway
