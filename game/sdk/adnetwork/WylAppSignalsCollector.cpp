/*
 * Gathers facts about the player, the installation and this run, and writes them into the signals
 * on request. Some are read once at construction and stay fixed, some are asked of the provider at
 * each AddTo, and others are pushed in as games end or attribution arrives. The session start and
 * the attribution are also stored, so the next launch can report the former as its previous
 * session and begin with the latter. Work that goes through the thread executor refers to this
 * object or to stored values.
 */
#include "game/sdk/adnetwork/WylAppSignalsCollector.h"

#include "engine/data/Preferences.h"
#include "game/sdk/adnetwork/WylUnityThreadExecutor.h"
#include "game/sdk/core/Extensions.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr const char* SessionStartKey = "session_start_date_key";
constexpr const char* AttributionKey = "attribution_data_key";
constexpr size_t MostPurchases = 20;

// Fields without a value are left out, so an unknown attribution gives an object with fewer
// entries or none.
Json SignalOf(const WylAttributionData& data) {
    Json object = Json::Object();
    WylSignalsUtils::AddIfNotNull(object, "network", data.Network);
    WylSignalsUtils::AddIfNotNull(object, "campaign", data.Campaign);
    WylSignalsUtils::AddIfNotNull(object, "cost_type", data.CostType);
    WylSignalsUtils::AddIfNotNull(object, "cost_amount", data.CostAmount);
    WylSignalsUtils::AddIfNotNull(object, "cost_currency", data.CostCurrency);
    return object;
}

Json SignalOf(const std::vector<WylUserPurchase>& purchases) {
    Json list = Json::Array();
    // The smaller of the two counts is taken because first must not ask for more than the span
    // holds: 25 purchases give the first 20 in the provider's order, and 3 give all 3.
    for (const WylUserPurchase& purchase : std::span(purchases).first(std::min(purchases.size(), MostPurchases))) {
        Json object = Json::Object();
        WylSignalsUtils::AddIfNotNull(object, "id", purchase.ProductId);
        WylSignalsUtils::AddIfNotNull(object, "type", purchase.ProductType);
        WylSignalsUtils::AddIfNotNull(object, "price", purchase.Price);
        WylSignalsUtils::AddIfNotNull(object, "currency", purchase.Currency);
        list.Add(std::move(object));
    }
    return list;
}

}  // namespace

// The previous session's start is read in this list, before the body overwrites the same key with
// the present start. Reading it later would return this run's own date.
WylAppSignalsCollector::WylAppSignalsCollector(const IWylAppContextProvider& provider)
    : _appInfoProvider(provider),
      _startTime(DateTime::UtcNow()),
      UserId(provider.GetUserId()),
      PreviousSessionStartDate(Preferences::GetText(SessionStartKey)),
      AppOpenCountSinceInstall(provider.GetAppLaunchCount()),
      AppStoreId(provider.GetAppleStoreId()),
      _initialGameCount(provider.GetGameCount()) {
    // The attribution of an earlier run stands in until SetAttribution brings a new one.
    const Json stored = WylSignalsStorage::Get(AttributionKey);
    _attributionData = {stored["Network"].AsText(), stored["Campaign"].AsText(), stored["CostType"].AsText(),
                        WylSignalsUtils::NumberOf(stored["CostAmount"]), stored["CostCurrency"].AsText()};
    // Without a known first launch the text stays empty.
    if (const std::optional<DateTime> first = provider.GetFirstAppLaunchDate())
        FirstAppLaunchDate = DateTimeExtension::ToIsoFormat(*first);
    Preferences::SetText(SessionStartKey, DateTimeExtension::ToIsoFormat(_startTime));
    RefreshPurchases();
}

// Games are added up for this run only; neither sum is stored.
void WylAppSignalsCollector::CountGame(const WylGameOutcome& outcome) {
    GameWonCount += outcome.Won;
    PlayTime += outcome.DurationSeconds;
}

void WylAppSignalsCollector::SetAttribution(const WylAttributionData& data) {
    _attributionData = data;
    const auto kept = [](const auto& value) { return WylSignalsUtils::OrNull(value); };
    const Json stored = Json::Object({{"Network", kept(data.Network)},
                                      {"Campaign", kept(data.Campaign)},
                                      {"CostType", kept(data.CostType)},
                                      {"CostAmount", kept(data.CostAmount)},
                                      {"CostCurrency", kept(data.CostCurrency)}});
    // The new data counts for AddTo at once, and only the saving goes through the executor. The
    // closure holds its own Json, as the reference to data may no longer be valid when it runs.
    WylUnityThreadExecutor::Execute([stored] { WylSignalsStorage::Save(AttributionKey, stored); });
}

void WylAppSignalsCollector::RefreshPurchases() {
    // The closure keeps a pointer to this collector, which therefore has to live until it has run.
    // Until then AddTo reports the purchases known before.
    WylUnityThreadExecutor::Execute([this] { _userPurchase = _appInfoProvider.GetUserPurchases(); });
}

void WylAppSignalsCollector::AddTo(Json& signals) const {
    const auto add = [&](std::string_view key, const auto& value) {
        WylSignalsUtils::AddIfNotNull(signals, key, value);
    };
    add("session_id", _appInfoProvider.GetSessionId());
    add("install_date", FirstAppLaunchDate);
    add("session_start_date", DateTimeExtension::ToIsoFormat(_startTime));
    add("prev_session_start_date", PreviousSessionStartDate);
    add("app_open_count_since_install", AppOpenCountSinceInstall);
    add("session_count_since_install", _appInfoProvider.GetSessionCountSinceInstall());
    add("qir_user_id", UserId);
    add("mmp_id", _appInfoProvider.GetAttributionUserId());
    // Both counts must be known, since the second signal is a difference. With 40 games at the
    // start and 43 now, the signals are 43 since the installation and 3 for this run.
    if (const std::optional<int> games = _appInfoProvider.GetGameCount(); games && _initialGameCount) {
        signals.Set("game_count_since_install", *games);
        signals.Set("game_count", *games - *_initialGameCount);
    }
    signals.Set("perf_metrics", Json::Object({{"bad_frames", _perfMetrics.BadFrames},
                                              {"terrible_frames", _perfMetrics.TerribleFrames}}));
    signals.Set("game_count_success", GameWonCount);
    signals.Set("play_time", PlayTime);
    // Counts whole seconds, so 90.7 becomes 90. If the clock has been set back since the start the
    // difference is negative, and 0 is sent.
    signals.Set("total_time", std::max<int64_t>((DateTime::UtcNow() - _startTime).ticks / TimeSpan::TicksPerSecond, 0));
    add("appstore_id", AppStoreId);
    signals.Set("attribution", SignalOf(_attributionData));
    signals.Set("purchase_since_install", SignalOf(_userPurchase));
}

}  // namespace flumeway
