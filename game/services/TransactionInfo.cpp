#include "game/services/TransactionInfo.h"

#include "engine/core/FormatCulture.h"

namespace flumeway {

using engine::EnumName;

ItemTransactionParameters TransactionInfo::GetItemTransactionParameters(const ItemTransactionInfo& item,
                                                                        TransactionType transactionType, int units,
                                                                        int balance) const {
    ItemTransactionParameters parameters;
    parameters.item = item;
    parameters.nbUnits = units;
    parameters.transactionType = transactionType;
    parameters.balance = balance;
    parameters.placement = EnumName(placement);
    parameters.subPlacement = EnumName(subPlacement);
    parameters.level = level;
    if (purchaseInfo) {
        parameters.placementId = purchaseInfo->transactionId;
        parameters.iapLocalCurrency = engine::ToLower(purchaseInfo->isoCurrencyCode);
        parameters.unitCost = double(purchaseInfo->localizedPrice / float(units));
    }
    return parameters;
}

}  // namespace flumeway
