#include "game/sdk/analytics/AnalyticsManager.h"

#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "game/sdk/analytics/AnalyticsRecords.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/core/TolvexBrumeServices.h"

namespace flumeway {

using namespace engine;

namespace {

template <class T>
Json Optional(const std::optional<T>& value) {
    return value ? Json(*value) : Json();
}
Json OrNothing(const std::string& text) { return text.empty() ? Json() : Json(text); }
void CountOneMore(const PlayerPrefsInt& count) { count.SetValue(std::clamp(count.Value(), 0, INT32_MAX - 1) + 1); }

}  // namespace

AnalyticsManager::AnalyticsManager() {
    if (!firstLaunch.HasValue()) firstLaunch.SetValue(DateTime::UtcNow());
    CountOneMore(launchCount);
    BeginSession();
}

void AnalyticsManager::BeginSession() {
    sessionId = NewGuid();
    sessionBegan = Time::UtcTicks();
    CountOneMore(sessionCount);
}

QirSessionInfo AnalyticsManager::Session() const {
    const int64_t length = std::max<int64_t>(0, Time::UtcTicks() - sessionBegan);  // the clock may be set back
    return {sessionId, int(length / TimeSpan::TicksPerSecond), sessionCount.Value()};
}

void AnalyticsManager::OnApplicationPause(bool paused) {
    if (paused) {
        pausedSince = Time::UtcTicks();
    } else if (pausedSince != 0) {
        const int64_t away = Time::UtcTicks() - std::exchange(pausedSince, 0);
        const AnalyticsConfig config = TolvexBrume::GetItemOrDefault<AnalyticsConfig>();
        if (away > config.sessionIdRenewalIntervalInSeconds * TimeSpan::TicksPerSecond) BeginSession();
    }
}

void AnalyticsManager::TrackGameStarted(const GameStartedParameters& parameters) {
    const Json data = Json::Object({
        {"level", parameters.level},
        {"ordinal", parameters.ordinal},
        {"loop", parameters.loop},
        {"level_definition_id", OrNothing(parameters.levelDefinitionID)},
        {"progression", EnumName(parameters.progression)},
        {"level_moves", parameters.levelMoves},
        {"additional_moves_granted", parameters.additionalMovesGranted},
        {"number_of_objectives", Optional(parameters.numberOfObjectives)},
        {"game_mode", EnumName(parameters.gameMode)},
        {"seed", OrNothing(parameters.seed)},
    });
    CountOneMore(gameCount);
    currentLevel = parameters.level;
    gameSeconds = 0;
    isGameTimed = true;
    badFrames = terribleFrames = 0;
    EventTracked.Raise({"game_start", "app", data, parameters.eventContextProperties, {}});
}

void AnalyticsManager::TrackGameFinished(const GameFinishedParameters& parameters) {
    isGameTimed = false;
    const Json data = Json::Object({
        {"game_duration", parameters.gameDuration > 0 ? parameters.gameDuration : int(gameSeconds * 1000)},
        {"level", parameters.level},
        {"status", parameters.status},
        {"score", parameters.score},
        {"level_definition_id", OrNothing(parameters.levelDefinitionID)},
        {"game_end_reason", OrNothing(parameters.gameEndReason)},
        {"nb_stars", Optional(parameters.nbStars)},
        {"moves_used", Optional(parameters.movesUsed)},
        {"moves_left", Optional(parameters.movesLeft)},
        {"objectives_left", Optional(parameters.objectivesLeft)},
        {"soft_currency_used", parameters.softCurrencyUsed},
        {"hard_currency_used", parameters.hardCurrencyUsed},
        {"egps_used", parameters.egpsUsed},
        {"egps_rv_used", parameters.egpsRvUsed},
        {"level_moves", Optional(parameters.levelMoves)},
        {"additional_moves_granted", Optional(parameters.additionalMovesGranted)},
        {"egp_moves", Optional(parameters.egpMoves)},
        {"nb_in_game_boosters_used", Optional(parameters.nbInGameBoostersUsed)},
    });
    EventTracked.Raise({"game_finish", "app", data, parameters.eventContextProperties, {}});
    const Json frames = Json::Object({{"bad_frames", badFrames}, {"terrible_frames", terribleFrames}});
    EventTracked.Raise({"performance_metrics", "app", frames, {}, {}});
}

void AnalyticsManager::TrackAttribution(const Json& data) {
    EventTracked.Raise({"attribution_changed", "impression", data, {}, {}});
}

void AnalyticsManager::SetGamePaused(bool paused) { isGameTimed = !paused; }

void AnalyticsManager::CountFrame(float seconds) {
    if (isGameTimed) gameSeconds += double(Min(seconds, Time::MaximumDelta()));
    if (seconds > 0.2f) ++terribleFrames;
    else if (seconds > 0.05f) ++badFrames;
}

void AnalyticsManager::TrackItemTransaction(const ItemTransactionParameters& parameters) {
    const Json data = Json::Object({
        {"item_name", parameters.item.itemName},
        {"item_type", EnumName(parameters.item.itemType)},
        {"nb_units", parameters.nbUnits},
        {"transaction_type", EnumName(parameters.transactionType)},
        {"resource_type", parameters.resourceType ? Json(EnumName(*parameters.resourceType)) : Json()},
        {"level", OrNothing(parameters.level)},
        {"unit_cost", Optional(parameters.unitCost)},
        {"currency_used", EnumName(parameters.currencyUsed)},
        {"balance", Optional(parameters.balance)},
        {"iap_local_currency", OrNothing(parameters.iapLocalCurrency)},
        {"placement", OrNothing(parameters.placement)},
        {"sub_placement", OrNothing(parameters.subPlacement)},
        {"placement_id", OrNothing(parameters.placementId)},
    });
    EventTracked.Raise({"item_transaction", "app", data, parameters.eventContextProperties, {}});
}

void AnalyticsManager::TrackCustomEvent(std::string_view name, std::string_view type,
                                        std::span<const AnalyticsProvider> providers, const Json& context) {
    EventTracked.Raise({std::string(name),
                        type.empty() ? "custom" : std::string(type),
                        {},
                        context,
                        {providers.begin(), providers.end()}});
}

void AnalyticsManager::OnGameInteractable() {
    EventTracked.Raise({"loading_time", "app", Json::Object({{"seconds", float(Time::RealNow())}}), {}, {}});
}

QirSessionInfo AnalyticsParametersInjector::GetCurrentQirSessionInfo() {
    const AnalyticsManager* const manager = TolvexBrumeServices::TryGet<AnalyticsManager>();
    return manager ? manager->Session() : QirSessionInfo();
}

std::string AnalyticsUserIdHelper::GetUserId() { return Preferences::GetText("TOLVEX_ANALYTICS_USER_IDENTIFIER"); }

}  // namespace flumeway
