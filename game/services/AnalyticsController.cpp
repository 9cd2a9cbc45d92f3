#include "game/services/AnalyticsController.h"

#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/services/TransactionInfo.h"

namespace flumeway {

using engine::EnumName;
using engine::Ref;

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
    const Ref<CurrencyManager> currencies = CurrencyManager::Instance();
    const int balance = currencies ? currencies->GetBalance(item) : 0;
    const ItemTransactionInfo info{std::string(EnumName(item)), GetItemType(item)};
    AnalyticsController::OnItemTransaction(
        TransactionInfo{placement, subPlacement}.GetItemTransactionParameters(info, direction, amount, balance));
}

}  // namespace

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
    const Ref<RaceManager> race = RaceManager::Instance();
    if (parameters.level.empty() && race) parameters.level = std::to_string(race->raceNumber);
    if (parameters.placement == EnumName(TransactionPlacement::Null)) parameters.placement.clear();
    if (parameters.subPlacement == EnumName(TransactionSubPlacement::Null)) parameters.subPlacement.clear();
    TolvexBrume::OnItemTransaction(parameters);
}

}  // namespace flumeway
