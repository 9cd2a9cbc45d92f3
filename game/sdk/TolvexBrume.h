// The one door to the maker's services: remote configuration, advertisements, purchases, analytics, crash reports.
#pragma once

#include "engine/core/StaticEvent.h"
#include "game/foundation/RemoteProfile.h"

#include <exception>
#include <span>

namespace engine {
class Json;
}

namespace flumeway {

// How the services' start ended.
struct TolvexBrumeInitCallbackResult {
    bool AdsConsentGranted = false;
    bool AnalyticsConsentGranted = false;
    bool IsEmbargoCountry = false;
    bool IsAnalyticsEnforcementEnabled = false;
    std::string CountryCode;
    bool AnalyticsProvidersInitializedSuccessfully = false;
    bool AdsInitializedSuccessfully = false;
};

enum class AnalyticsProvider { TolvexAnalytics = 0, FirebaseAnalytics = 1, Adjust = 2 };

class TolvexBrume {
public:
    // Called once, with the result, when the services have started; at once when they have already. A callback that
    // is added twice is called once.
    template <class Owner, class Base>
    static void SubscribeOnInitFinishedEvent(Owner* owner, void (Base::*method)(const TolvexBrumeInitCallbackResult&)) {
        if (const TolvexBrumeInitCallbackResult* const result = InitResult()) return (static_cast<Base*>(owner)->*method)(*result);
        initFinished.Remove(owner, method);
        initFinished.Add(owner, method);
    }
    template <class Owner, class Base>
    static void UnSubscribeOnInitFinishedEvent(Owner* owner, void (Base::*method)(const TolvexBrumeInitCallbackResult&)) {
        initFinished.Remove(owner, method);
    }
    static void FinishInit(TolvexBrumeInitCallbackResult result);  // the services call it, once

    // The configured record of the type; its defaults where the configuration says nothing.
    template <class T>
    static T GetItemOrDefault() {
        T record;
        RemoteProfile::Current().Fill(record);
        return record;
    }
    // All configured records of the type; one with its defaults where there are none.
    template <class T>
    static std::vector<T> GetItemsOrDefaults() { return {GetItemOrDefault<T>()}; }

    // `context` is an object whose values keep their kinds. Without providers it goes to the usual ones.
    static void TrackCustomEventWithContext(std::string_view eventName);
    static void TrackCustomEventWithContext(std::string_view eventName, const engine::Json& context, std::string_view type = {},
                                            std::span<const AnalyticsProvider> providers = {});
    static void OnGameInteractable();  // the player sees the first screen

    static void SetCrashReportingCustomData(std::string_view key, std::string_view value);
    // Reports what was caught; the caller goes on.
    static void LogException(std::exception_ptr error);
    template <class Error>
        requires std::is_base_of_v<std::exception, Error>
    static void LogException(const Error& error) { LogException(std::make_exception_ptr(error)); }

    // Rewarded videos. The event tells whether one was loaded; remove the handler with its owner.
    inline static engine::StaticEvent<bool> RewardedVideoLoaded;
    static bool IsRewardedVideoAvailable();
    static void OnRewardedVideoButtonShown(std::string_view placement);

private:
    static const TolvexBrumeInitCallbackResult* InitResult();  // null until the services have started
    inline static engine::StaticEvent<const TolvexBrumeInitCallbackResult&> initFinished;
};

}  // namespace flumeway
