/*
 * Reads the settings from their JSON asset on first use, keeps that one object for later callers,
 * and picks the audio ad entry by platform.
 */
#include "game/sdk/core/TolvexSettings.h"

#include "engine/core/FormatCulture.h"
#include "engine/core/Static.h"
#include "engine/system/Machine.h"

namespace flumeway {

using namespace engine;

FIELDS(AudioAdConfig, IsEnabled, AdUnitId)
FIELDS(TolvexSettings, IsIAPEnabled, noAdsProductId, UseRemoteConfig, RateUrl, StorePageUrl, PrivacyPolicyUrl,
       LogsTimeStamps, CapturesEngineLogs, FilteredLogCategories, DevelopmentLogVerbosity, ReleaseLogVerbosity,
       AndroidAudioAds, IosAudioAds, GamesBeforeFirstInterstitial, SecondsBetweenInterstitials)

namespace {

constexpr std::string_view SettingsAddress = "settings/TolvexSettings";
Static<std::unique_ptr<TolvexSettings>> cached;

}  // namespace

bool TolvexSettings::Exists() { return Assets::Exists(SettingsAddress); }

const TolvexSettings& TolvexSettings::Get(bool forceReload) {
    // A forced reload destroys the object that earlier calls returned, so no reference may be held
    // across one.
    if (*cached && !forceReload) return **cached;
    *cached = std::make_unique<TolvexSettings>();
    if (Exists()) (*cached)->ImportFromJson(Assets::Text(SettingsAddress));
    return **cached;
}

const AudioAdConfig& TolvexSettings::AudioAds() const {
    // Lower case first, so that "iOS" and "ios" match alike; every other platform gets the Android
    // entry.
    return ToLower(Machine::Platform()) == "ios" ? IosAudioAds : AndroidAudioAds;
}

}  // namespace flumeway
