// The one door to the maker's services: remote configuration, advertisements, purchases, analytics, crash reports,
// privacy and ratings. Every call may come at any time, also before the services have started; see each for what it
// answers then. Callbacks run on the main thread.
#pragma once

#include "game/foundation/RemoteProfile.h"
#include "game/sdk/core/HandledAction.h"

#include <exception>
#include <span>

namespace flumeway {

class IPurchaseDelegate;
struct Bundle;
struct GameFinishedParameters;
struct GameStartedParameters;
struct ItemTransactionParameters;
struct LocalizedPriceInfo;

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
    using Result = const TolvexBrumeInitCallbackResult&;

    // Start. A callback is a function, or an object and its method. It is called once: when the services have started,
    // or inside the call when they have already. One that is added twice is called once.
    static void Start();  // with the game; the result comes in a later frame
    template <class... Callback>
    static void SubscribeOnInitFinishedEvent(Callback... callback) {
        const TolvexBrumeInitCallbackResult* const result = InitResult();
        if (!result) return InitFinished().Add(callback...);
        engine::Event<Result> now;
        now.Add(callback...);
        now.RaiseThrough(*result);
    }
    template <class... Callback>
    static void UnSubscribeOnInitFinishedEvent(Callback... callback) {
        InitFinished().Remove(callback...);
    }

    // Remote configuration: copies of the configured records. Before it has arrived, those of the last session.
    static bool IsTolvexDialReady();
    template <class T>
    static std::optional<T> GetItem() {
        WarnOfEarlyRead<T>("GetItem");
        return EarlyTolvexDial::GetItem<T>();
    }
    template <class T>
    static T GetItemOrDefault() {  // a new record where nothing is configured
        WarnOfEarlyRead<T>("GetItemOrDefault");
        return EarlyTolvexDial::GetItem<T>().value_or(T());
    }
    template <class T>
    static std::vector<T> GetItemsOrDefaults() {  // never empty
        WarnOfEarlyRead<T>("GetItemsOrDefaults");
        std::vector<T> all(size_t(Items().Count(engine::TypeName<T>())));
        for (size_t i = 0; i < all.size(); ++i) Items().Fill(all[i], int(i));
        if (all.empty()) all.emplace_back();
        return all;
    }
    static void ReadItem(FeatureConfig& record);  // the same, over a record with its defaults
    struct EarlyTolvexDial {                      // for who means to read the last session's
        template <class T>
        static std::optional<T> GetItem() {
            if (!Items().Has(engine::TypeName<T>())) return std::nullopt;
            T record;
            Items().Fill(record);
            return record;
        }
    };

    // Analytics. `eventContextProperties` is an object whose values keep their kinds. Without providers an event goes
    // to the usual ones.
    static void OnGameStarted(const GameStartedParameters& parameters);
    static void OnGameFinished(const GameFinishedParameters& parameters);
    static void OnItemTransaction(const ItemTransactionParameters& parameters);
    static void TrackCustomEventWithContext(std::string_view eventName);
    static void TrackCustomEventWithContext(std::string_view eventName, const engine::Json& eventContextProperties,
                                            std::string_view type = {},
                                            std::span<const AnalyticsProvider> analyticsProviders = {});
    static void OnGamePauseButtonClicked(bool paused);  // the game's timer stands meanwhile
    static void OnGameInteractable();                   // the player can use the first screen

    // Crash reports.
    static void SetCrashReportingCustomData(std::string_view key, std::string_view value);
    static void LogException(std::exception_ptr exception);  // reports what was caught; the caller goes on
    template <class Error>
    requires std::is_base_of_v<std::exception, Error>
    static void LogException(const Error& exception) { LogException(std::make_exception_ptr(exception)); }

    // Purchases. The outcome reaches the listeners in a later frame.
    static bool IsIAPEnabled();
    static bool IsChinaApp();
    static void RegisterIAPListener(engine::Ref<IPurchaseDelegate> listener);
    static void Purchase(const Bundle& bundle);
    static void RestorePurchases(std::function<void(bool success, const std::string& message)> successCallback);
    static std::string GetLocalizedProductPrice(std::string_view productId);  // empty where the store knows none
    static std::optional<LocalizedPriceInfo> GetLocalizedProductPriceInfo(std::string_view productId);

    // Advertisements. `onComplete` tells whether it was shown, or the reward earned: perhaps inside the call, perhaps
    // never. The game calls AdsController instead, which guards against all that.
    static void HideBanner();
    static void ShowInterstitial(std::function<void(bool)> onComplete, bool ignoreConditions,
                                 std::string_view interstitialType);
    static bool IsRewardedVideoAvailable();
    static void HoldRewardedVideosBack(bool areHeldBack);  // none is available meanwhile
    template <class... Callback>                           // told each time: whether one was loaded
    static void SubscribeOnRewardedVideoLoaded(Callback... callback) {
        RewardedVideoLoaded().Add(callback...);
    }
    template <class... Callback>
    static void UnSubscribeOnRewardedVideoLoaded(Callback... callback) {
        RewardedVideoLoaded().Remove(callback...);
    }
    static void ShowRewardedVideo(std::function<void(bool)> onComplete, std::string_view rewardedType);
    static void OnRewardedVideoButtonShown(std::string_view rewardedType);

    static void TryToShowAppRater();
    static void ShowGDPRSettings(std::function<void()> onSettingsClosed);

private:
    static const TolvexBrumeInitCallbackResult* InitResult();  // null until the services have started
    static HandledAction<Result>& InitFinished();
    static HandledAction<bool>& RewardedVideoLoaded();
    static const RemoteProfile& Items();
    static void WarnOfEarlyRead(std::string_view operation, std::string_view type);
    template <class T>
    static void WarnOfEarlyRead(std::string_view operation) {
        if constexpr (!requires { T::IsOfServices; }) WarnOfEarlyRead(operation, engine::TypeName<T>());
    }
};

}  // namespace flumeway
