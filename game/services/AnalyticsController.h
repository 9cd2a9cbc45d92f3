// The game's own events for the maker's analytics.
#pragma once

#include "game/sdk/TolvexBrume.h"
#include "game/services/Transactions.h"

namespace flumeway {

struct AnalyticsController {
    static constexpr AnalyticsProvider Providers[] = {AnalyticsProvider::TolvexAnalytics};  // where its events go

    // After the balance has changed.
    static void TrackCurrencyReceived(TransactionItem item, int amount, TransactionPlacement placement,
                                      TransactionSubPlacement subPlacement = TransactionSubPlacement::Null);
    static void TrackCurrencySpent(TransactionItem item, int amount, TransactionPlacement placement,
                                   TransactionSubPlacement subPlacement = TransactionSubPlacement::Null);
    static void OnItemTransaction(ItemTransactionParameters parameters);
};

}  // namespace flumeway
