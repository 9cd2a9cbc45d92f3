// A change of something that the player owns, as analytics gets it.
#pragma once

#include "game/sdk/analytics/AnalyticsRecords.h"
#include "game/services/Transactions.h"

namespace flumeway {

struct PurchaseInfo {  // the payment in the store behind a change
    std::string transactionId, isoCurrencyCode;
    float localizedPrice = 0;
};

struct TransactionInfo {
    TransactionPlacement placement = TransactionPlacement::Null;
    TransactionSubPlacement subPlacement = TransactionSubPlacement::Null;
    std::optional<PurchaseInfo> purchaseInfo;
    std::string level;  // empty: the running race

    TransactionInfo Copy() const { return {placement, subPlacement, std::nullopt, {}}; }  // only where it happened
    ItemTransactionParameters GetItemTransactionParameters(const ItemTransactionInfo& item,
                                                           TransactionType transactionType, int units,
                                                           int balance) const;
};

}  // namespace flumeway
