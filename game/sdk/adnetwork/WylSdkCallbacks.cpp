#include "game/sdk/adnetwork/WylSdkCallbacks.h"

#include "engine/core/Exceptions.h"
#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "game/foundation/texts/PlainText.h"
#include "game/sdk/adnetwork/WylLogger.h"
#include "game/sdk/adnetwork/WylUnityThreadExecutor.h"

#include <strings.h>
#include <charconv>

namespace flumeway {

using namespace engine;

namespace {

constexpr size_t MostSubscribers = 5;

struct AllCallbacks {
    WylEvent<bool> initialized;
    WylSdkCallbacks::AdEvents<WylAdInfo> interstitial;
    WylSdkCallbacks::AdEvents<bool, WylAdInfo> rewarded;
};
AllCallbacks callbacks;  // outlives restarts, which only take its handlers

template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    if (text.starts_with('+')) text.remove_prefix(1);
    Number number{};
    const auto [end, error] = FromChars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(double(number))) return std::nullopt;
    return number;
}

enum class Delivery { OnMainThread, InBackground };

template <class... Args>
void InvokeEvent(const WylEvent<Args...>& event, std::string_view eventName, Delivery delivery, const Args&... args) {
    const auto handlers = event.Current();
    if (handlers.empty()) return;
    if (handlers.size() > MostSubscribers)
        WylLogger::LogWarning("Event " + handlers.back().first + " has too many subscribers (>5)");
    if constexpr (sizeof...(Args) == 2) {
        const auto& [first, second] = std::tie(args...);
        WylLogger::LogDebug(Format("Invoking event: {0}. Params: {1}, {2}", eventName, first, second.ToText()));
    }
    const auto call = [handlers, args...] {
        for (const auto& [name, handler] : handlers) handler(args...);
    };
    if (delivery == Delivery::OnMainThread) return WylUnityThreadExecutor::ExecuteOnUpdate(call);
    try {
        call();
    } catch (...) {
        WylLogger::LogError(Format("Error in event: {0}, {1}", eventName, TextOf(std::current_exception())));
    }
}

// "OnRewardedAd" and "LoadedEvent" make one name. False: the name is none of this format's.
template <class... Hidden>
bool ForwardAdEvent(const WylSdkCallbacks::AdEvents<Hidden...>& events, std::string_view prefix, std::string_view name,
                    const Json& message) {
    using enum Delivery;
    if (!name.starts_with(prefix)) return false;
    const std::string_view what = name.substr(prefix.size());
    const WylAdInfo ad(message);
    if (what == "LoadedEvent") InvokeEvent(events.OnAdLoaded, name, OnMainThread, ad);
    else if (what == "LoadFailedEvent") InvokeEvent(events.OnAdLoadFailed, name, OnMainThread, WylErrorInfo(message));
    else if (what == "DisplayedEvent") InvokeEvent(events.OnAdDisplayed, name, OnMainThread, ad);
    else if (what == "ClickedEvent") InvokeEvent(events.OnAdClicked, name, OnMainThread, ad);
    else if (what == "ImpressionEvent") InvokeEvent(events.OnAdImpression, name, InBackground, ad);
    else if (what != "HiddenEvent") return false;
    else if constexpr (sizeof...(Hidden) == 1) InvokeEvent(events.OnAdHidden, name, OnMainThread, ad);
    else
        InvokeEvent(events.OnAdHidden, name, OnMainThread,
                    WylSdkUtils::GetBoolFromDictionary(message, "rewardUser", true), ad);
    return true;
}

}  // namespace

Json WylSdkUtils::Typed(std::string_view text) {
    const std::string bare(PlainText::Trim(text));
    if (strcasecmp(bare.c_str(), "true") == 0) return true;
    if (strcasecmp(bare.c_str(), "false") == 0) return false;
    if (const auto whole = ParseNumber<int>(bare)) return *whole;
    if (const auto number = ParseNumber<double>(bare)) return *number;
    return text;
}

std::string WylSdkUtils::ToInvariantString(const Json& value) {
    if (value.IsBoolean()) return value.AsBoolean() ? "True" : "False";
    return value.IsText() ? value.AsText() : value.ToText();
}
std::string WylSdkUtils::GetStringFromDictionary(const Json& dictionary, std::string_view key,
                                                 std::string defaultValue) {
    return dictionary[key].IsNull() ? defaultValue : ToInvariantString(dictionary[key]);
}
bool WylSdkUtils::GetBoolFromDictionary(const Json& dictionary, std::string_view key, bool defaultValue) {
    return Typed(GetStringFromDictionary(dictionary, key)).AsBoolean(defaultValue);
}
double WylSdkUtils::GetDoubleFromDictionary(const Json& dictionary, std::string_view key, double defaultValue) {
    return Typed(GetStringFromDictionary(dictionary, key)).AsNumber(defaultValue);
}
int WylSdkUtils::GetIntFromDictionary(const Json& dictionary, std::string_view key, int defaultValue) {
    const double number = GetDoubleFromDictionary(dictionary, key, defaultValue);
    return number == std::floor(number) && number >= INT32_MIN && number <= INT32_MAX ? int(number) : defaultValue;
}

WylAdInfo::WylAdInfo(const Json& message)
    : Name(WylSdkUtils::GetStringFromDictionary(message, "name")),
      Id(WylSdkUtils::GetStringFromDictionary(message, "id")),
      AdFormat(WylSdkUtils::GetStringFromDictionary(message, "adFormat")),
      Revenue(WylSdkUtils::GetDoubleFromDictionary(message, "revenue", 0)),
      CreativeId(WylSdkUtils::GetStringFromDictionary(message, "creativeId")) {}
std::string WylAdInfo::ToText() const {
    return Format("[WylAdInfo: name={0}, id={1}, adFormat={2}, revenue={3}, creativeId={4}]", Name, Id, AdFormat,
                  Revenue, CreativeId);
}

WylErrorInfo::WylErrorInfo(const Json& message)
    : Code(WylSdkUtils::GetIntFromDictionary(message, "errorCode", -1)),
      Message(WylSdkUtils::GetStringFromDictionary(message, "errorMessage")) {}
std::string WylErrorInfo::ToText() const { return Format("[ErrorInfo code: {0}, message: {1}]", Code, Message); }

WylEvent<bool>& WylSdkCallbacks::OnSdkInitialized() { return callbacks.initialized; }
WylSdkCallbacks::AdEvents<WylAdInfo>& WylSdkCallbacks::Interstitial() { return callbacks.interstitial; }
WylSdkCallbacks::AdEvents<bool, WylAdInfo>& WylSdkCallbacks::Rewarded() { return callbacks.rewarded; }

void WylSdkCallbacks::ForwardEvent(std::string_view eventPropsStr) {
    const Json message = Json::Parse(eventPropsStr);
    if (message.IsNull()) return WylLogger::LogError("Failed to forward event due to invalid event data");
    if (!message.IsObject()) throw std::invalid_argument("the message is no object");
    const std::string name = WylSdkUtils::GetStringFromDictionary(message, "name");
    if (name.empty()) return WylLogger::LogError("Event name is missing in the forwarded event data");
    if (name == "OnSdkInitializedEvent")
        return InvokeEvent(OnSdkInitialized(), name, Delivery::OnMainThread,
                           WylSdkUtils::GetBoolFromDictionary(message, "isSuccessfullyInitialized", false));
    if (!ForwardAdEvent(Interstitial(), "OnInterstitial", name, message) &&
        !ForwardAdEvent(Rewarded(), "OnRewardedAd", name, message))
        WylLogger::LogWarning("Unknown WYL Ads event fired: " + name);
}

}  // namespace flumeway
