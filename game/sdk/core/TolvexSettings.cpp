#include "game/sdk/core/TolvexSettings.h"

#include "engine/core/Static.h"

namespace flumeway {

using namespace engine;

FIELDS(TolvexSettings, IsIAPEnabled, UseRemoteConfig, GamesBeforeFirstInterstitial, SecondsBetweenInterstitials)

namespace {

Static<std::unique_ptr<TolvexSettings>> cached;

}  // namespace

const TolvexSettings& TolvexSettings::Get(bool forceReload) {
    constexpr std::string_view address = "settings/TolvexSettings";
    if (*cached && !forceReload) return **cached;
    *cached = std::make_unique<TolvexSettings>();
    if (Assets::Exists(address)) (*cached)->ImportFromJson(Assets::Text(address));
    return **cached;
}

}  // namespace flumeway
