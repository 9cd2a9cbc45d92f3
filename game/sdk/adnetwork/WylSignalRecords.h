// What the host tells the publisher signals, and what they ask of it. An empty text means that there is none.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/data/Json.h"

namespace flumeway {

struct WylGameOutcome {
    int DurationSeconds = 0;
    bool Won = false;
};

struct WylAttributionData {
    std::string Network;
    std::string Campaign;
    std::string CostType;
    std::optional<double> CostAmount;
    std::string CostCurrency;
};

struct WylPerfMetrics {
    int BadFrames = 0;
    int TerribleFrames = 0;
};

struct WylUserPurchase {
    std::string ProductId;
    std::string ProductType;
    std::optional<double> Price;
    std::string Currency;
};

struct WylLoadedAdData {
    std::string Id;
    std::string AdNetwork;
    std::optional<double> Revenue;
    std::string CreativeId;
};

struct WylClosedAdData : WylLoadedAdData {
    int DurationSeconds = 0;
    std::optional<bool> WasRewarded;
};

class IWylAppContextProvider {
public:
    virtual ~IWylAppContextProvider() = default;
    virtual std::string GetHostVersion() const = 0;
    virtual std::optional<engine::DateTime> GetFirstAppLaunchDate() const = 0;
    virtual std::optional<int> GetAppLaunchCount() const = 0;
    virtual std::optional<int> GetGameCount() const = 0;
    virtual std::string GetUserId() const = 0;
    virtual std::string GetAppleStoreId() const = 0;
    virtual std::string GetAttributionUserId() const = 0;
    virtual std::string GetSessionId() const = 0;
    virtual std::optional<int> GetSessionCountSinceInstall() const = 0;
    virtual std::optional<int> GetInterstitialAdCountSinceInstall() const = 0;
    virtual std::optional<int> GetRewardedVideoAdCountSinceInstall() const = 0;
    virtual std::vector<WylUserPurchase> GetUserPurchases() const = 0;
};

struct WylSignalsUtils {
    static engine::Json OrNull(const std::string& text) { return text.empty() ? engine::Json() : engine::Json(text); }
    template <class T>
    static engine::Json OrNull(const std::optional<T>& value) {
        return value ? engine::Json(*value) : engine::Json();
    }
    template <class T>
    static void AddIfNotNull(engine::Json& object, std::string_view key, const T& value) {
        if (engine::Json entry = OrNull(value); !entry.IsNull()) object.Set(key, std::move(entry));
    }
    static std::optional<double> NumberOf(const engine::Json& value) {
        return value.IsNumber() ? std::optional(value.AsNumber()) : std::nullopt;
    }
};

struct WylSignalsStorage {
    static engine::Json Get(std::string_view key);  // null where it is absent or no JSON
    static void Save(std::string_view key, const engine::Json& value);
};

}  // namespace flumeway
