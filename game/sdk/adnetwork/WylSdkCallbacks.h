// What the ad network's plug-in tells, as events. Handlers run on the main thread in a later pass, in the order of
// arrival; only those of impressions run at once, on the plug-in's thread.
#pragma once

#include "engine/core/Static.h"
#include "engine/data/Json.h"

#include <functional>
#include <mutex>

namespace flumeway {

enum class WylAdFormat { RewardedVideo = 0, Interstitial = 1 };

// Values of a message, which may also come as texts. What is absent or makes no sense gives the default.
struct WylSdkUtils {
    static std::string GetStringFromDictionary(const engine::Json& dictionary, std::string_view key,
                                               std::string defaultValue = {});
    static bool GetBoolFromDictionary(const engine::Json& dictionary, std::string_view key, bool defaultValue);
    static double GetDoubleFromDictionary(const engine::Json& dictionary, std::string_view key, double defaultValue);
    static int GetIntFromDictionary(const engine::Json& dictionary, std::string_view key, int defaultValue);
    static std::string ToInvariantString(const engine::Json& value);
    static engine::Json Typed(std::string_view text);  // a truth value, an integer or a number where it is one
};

struct WylAdInfo {
    explicit WylAdInfo(const engine::Json& message);
    std::string Name;  // of the event
    std::string Id;
    std::string AdFormat;
    double Revenue;
    std::string CreativeId;
    std::string ToText() const;
};

struct WylErrorInfo {
    explicit WylErrorInfo(const engine::Json& message);
    int Code;
    std::string Message;
    std::string ToText() const;
};

// Handlers by name. Unlike the engine's events, another thread may take a copy of them.
template <class... Args>
class WylEvent final : engine::StaticValue {
public:
    using Handlers = std::vector<std::pair<std::string, std::function<void(Args...)>>>;

    void Add(std::string name, std::function<void(Args...)> handler) {
        const std::lock_guard guard(lock);
        handlers.emplace_back(std::move(name), std::move(handler));
    }
    void Remove(std::string_view name) {
        const std::lock_guard guard(lock);
        std::erase_if(handlers, [=](const auto& handler) { return handler.first == name; });
    }
    Handlers Current() const {
        const std::lock_guard guard(lock);
        return handlers;
    }

private:
    void Reset() override { handlers.clear(); }
    mutable std::mutex lock;
    Handlers handlers;
};

struct WylSdkCallbacks {
    template <class... Hidden>
    struct AdEvents {
        WylEvent<WylAdInfo> OnAdLoaded;
        WylEvent<WylErrorInfo> OnAdLoadFailed;
        WylEvent<WylAdInfo> OnAdDisplayed;
        WylEvent<WylAdInfo> OnAdClicked;
        WylEvent<WylAdInfo> OnAdImpression;
        WylEvent<Hidden...> OnAdHidden;
    };
    static WylEvent<bool>& OnSdkInitialized();  // whether it succeeded
    static AdEvents<WylAdInfo>& Interstitial();
    static AdEvents<bool, WylAdInfo>& Rewarded();  // hidden: whether the reward is earned

    static void ForwardEvent(std::string_view eventPropsStr);  // from any thread; throws where it is no JSON object
};

}  // namespace flumeway
