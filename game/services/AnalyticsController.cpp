#include "game/services/AnalyticsController.h"

#include "game/sdk/analytics/AnalyticsRecords.h"

namespace flumeway {

void AnalyticsController::TrackCurrencyReceived(TransactionItem, int, TransactionPlacement, TransactionSubPlacement) {
    NOT_BUILT_YET();
}
void AnalyticsController::TrackCurrencySpent(TransactionItem, int, TransactionPlacement, TransactionSubPlacement) {
    NOT_BUILT_YET();
}
void AnalyticsController::OnItemTransaction(ItemTransactionParameters) { NOT_BUILT_YET(); }

}  // namespace flumeway
