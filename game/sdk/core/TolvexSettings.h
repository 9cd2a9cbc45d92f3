// How the services of this build are set up: one data asset for each module that has anything to set.
#pragma once

#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "game/sdk/core/LogContext.h"

namespace flumeway {

ENUM_NAMES(LogVerbosity, Debug, Info, Warning, Error)

// Base of those assets: `class IdentitySettingsAsset : public SettingsAsset<IdentitySettingsAsset>` stands in
// content/settings/IdentitySettings.json.
template <class T>
class SettingsAsset : public engine::DataAsset {
public:
    using Base = engine::DataAsset;

    static engine::Ref<T> Load() {  // none, and a message, where there is no such file
        std::string_view name = engine::TypeName<T>();
        if (name.ends_with("Asset")) name.remove_suffix(5);
        const std::string address = "settings/" + std::string(name);
        if (engine::Assets::Exists(address)) return engine::Assets::Get<T>(address);
        engine::Log::Error("There are no settings for {0}", engine::TypeName<T>());
        return nullptr;
    }
};

struct AudioAdConfig {
    bool IsEnabled = false;  // the race's interface then keeps a place free for them
    std::string AdUnitId;
    static const engine::FieldTable& Fields();
};

class TolvexSettings : public engine::DataAsset {
    OBJECT_TYPE(TolvexSettings, engine::DataAsset)

public:
    static const TolvexSettings& Get(bool forceReload = false);  // as they are below where there is no file
    static bool Exists();

    bool IsIAPEnabled = true;
    std::string noAdsProductId;  // in the store
    bool UseRemoteConfig = true;

    // Where players rate the game: this page, or else the store's with the game's id behind it.
    std::string RateUrl;
    std::string StorePageUrl = "https://store.flumeway.example/apps/details?id=";

    std::string PrivacyPolicyUrl;  // linked from the privacy settings; empty: no link

    // What the services' own log writes.
    bool LogsTimeStamps = false;
    bool CapturesEngineLogs = false;                             // its warnings and errors go along with crash reports
    std::vector<std::string> FilteredLogCategories;              // these write errors only
    LogVerbosity DevelopmentLogVerbosity = LogVerbosity::Debug;  // the lowest that is written with --debugger
    LogVerbosity ReleaseLogVerbosity = LogVerbosity::Debug;      // and without

    AudioAdConfig AndroidAudioAds;  // also where it is no phone
    AudioAdConfig IosAudioAds;
    const AudioAdConfig& AudioAds() const;  // of this platform

    // When the game may show an interstitial.
    int GamesBeforeFirstInterstitial = 3;
    float SecondsBetweenInterstitials = 90;
};

}  // namespace flumeway
