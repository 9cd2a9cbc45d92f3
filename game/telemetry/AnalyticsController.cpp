#include "game/services/AnalyticsController.h"

#include "game/meta/cards/CardManager.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/services/TransactionInfo.h"

namespace flumeway {

using namespace engine;

namespace {

ItemType GetItemType(TransactionItem item) {
    switch (item) {
        case TransactionItem::coins: return ItemType::soft_currency;
        case TransactionItem::gems: return ItemType::hard_currency;
        case TransactionItem::xp: return ItemType::other;
        default: return ItemType::unknown;
    }
}

void TrackCurrency(TransactionType direction, TransactionItem item, int amount, TransactionPlacement placement,
                   TransactionSubPlacement subPlacement) {
    const Ref<CurrencyManager> currencies = CurrencyManager::Registered();
    const int balance = currencies ? currencies->GetBalance(item) : 0;
    const ItemTransactionInfo info{std::string(EnumName(item)), GetItemType(item)};
    AnalyticsController::OnItemTransaction(
        TransactionInfo{placement, subPlacement}.GetItemTransactionParameters(info, direction, amount, balance));
}

}  // namespace

Json AnalyticsController::GetDefaultContext() {
    const Ref<CurrencyManager> currencies = CurrencyManager::Registered();
    const Ref<CardManager> cards = CardManager::Registered();
    const Ref<CupManager> cups = CupManager::Registered();
    if (!currencies || !cards || !cups) {
        Log::Warning("CurrencyManager, CardManager or CupManager is not initialized. Cannot create default context.");
        return Json::Object();
    }
    const auto worn = [&](CardType type) {
        const Ref<CardData> card = cards->GetSelectedCard(type);
        return card ? card->Id() : std::string();
    };
    return Json::Object({{"coin_balance", currencies->GetBalance(CurrencyType::Coins)},
                         {"gem_balance", currencies->GetBalance(CurrencyType::Gems)},
                         {"xp_balance", currencies->GetBalance(CurrencyType::XP)},
                         {"character", worn(CardType::Character)},
                         {"glider", worn(CardType::Glider)},
                         {"floatie", worn(CardType::Floatie)},
                         {"level", std::to_string(cups->CurrentCupNumber())},
                         {"cup_index", cups->CurrentCupIndex()},
                         {"race_number", std::to_string(cups->GetCurrentRaceNumber())}});
}

void AnalyticsController::Track(Text eventName, Values values, Json context) {
    for (const auto& [key, value] : values) context.Set(key, value);
    TolvexBrume::TrackCustomEventWithContext(eventName, context, "custom", Providers);
}

std::string AnalyticsController::FormatSeconds(float seconds) { return Format("{0:0.#}", seconds); }
std::string AnalyticsController::FormatPoints(float points) { return Format("{0:0.##}", points); }
std::string AnalyticsController::FormatTimingSeconds(float seconds) { return Format("{0:0.00}", seconds); }
float AnalyticsController::RoundAnalyticsSeconds(float seconds) { return std::nearbyint(seconds * 100) / 100; }

void AnalyticsController::TrackCurrencyReceived(TransactionItem item, int amount, TransactionPlacement placement,
                                                TransactionSubPlacement subPlacement) {
    TrackCurrency(TransactionType::In, item, amount, placement, subPlacement);
}
void AnalyticsController::TrackCurrencySpent(TransactionItem item, int amount, TransactionPlacement placement,
                                             TransactionSubPlacement subPlacement) {
    TrackCurrency(TransactionType::Out, item, amount, placement, subPlacement);
}

void AnalyticsController::OnItemTransaction(ItemTransactionParameters parameters) {
    if (parameters.placement == EnumName(TransactionPlacement::cheat)) return;
    const Ref<RaceManager> race = RaceManager::Registered();
    if (parameters.level.empty() && race) parameters.level = std::to_string(race->raceNumber);
    if (parameters.placement == EnumName(TransactionPlacement::Null)) parameters.placement.clear();
    if (parameters.subPlacement == EnumName(TransactionSubPlacement::Null)) parameters.subPlacement.clear();
    TolvexBrume::OnItemTransaction(parameters);
}

}  // namespace flumeway
