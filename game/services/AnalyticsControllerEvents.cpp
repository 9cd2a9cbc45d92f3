// Events that nothing sends yet.
#include "game/race/flow/phases/RaceContextSnapshot.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using engine::Json;

Json AnalyticsController::GetDefaultContext() {
    NOT_BUILT_YET();
    return Json::Object();
}
Json AnalyticsController::GetSlingshotDefaultContext(int) {
    NOT_BUILT_YET();
    return Json::Object();
}
void AnalyticsController::EliminationRaceGameStart() {
    RaceContextSnapshot::Capture();
    NOT_BUILT_YET();
}
void AnalyticsController::EliminationRaceGameEnd(bool) { NOT_BUILT_YET(); }
void AnalyticsController::TrackReachPoolAdjust(int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackGemReviveShown() { NOT_BUILT_YET(); }
void AnalyticsController::TrackGemReviveUsed(int, int, int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackFreeReviveShown() { NOT_BUILT_YET(); }
void AnalyticsController::TrackFreeReviveUsed() { NOT_BUILT_YET(); }
void AnalyticsController::TrackDownhillBraidsBuilt(int, uint32_t, uint32_t, int, int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackFtueJumpDeath(Text, Text, int, int, bool, float) { NOT_BUILT_YET(); }
void AnalyticsController::TrackFtueLevelComplete(Text, int, float, bool) { NOT_BUILT_YET(); }
void AnalyticsController::TrackStartBoost(bool) { NOT_BUILT_YET(); }
void AnalyticsController::PlayerStartNullRef(Text, bool, bool, bool, bool, Text) { NOT_BUILT_YET(); }
void AnalyticsController::TrackChestRoomKeySpawned(int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackChestRoomKeyCollected(int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackChestRoomPanelView(EChestRoomOpenSource, int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackChestRoomChestOpened(int, ChestRoomChestRewardType, int, Text, const ChestroomConfig&,
                                                    int, bool, EChestRoomKeysSource, int) {
    NOT_BUILT_YET();
}
void AnalyticsController::TrackChestRoomKeysRefilled(int, int, int, int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackChestRoomClosed(int, int, int, int, int, EChestRoomClosedBy) { NOT_BUILT_YET(); }
void AnalyticsController::TrackSpecialOfferPromptShown(int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackSpecialOfferPromptBought(int) { NOT_BUILT_YET(); }
void AnalyticsController::CardDealPurchased(Text, int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackAvatarChanged() { NOT_BUILT_YET(); }
void AnalyticsController::TrackNavigationTabSelected(Text) { NOT_BUILT_YET(); }
void AnalyticsController::TrackPlayerRatingPopupShown() { NOT_BUILT_YET(); }
void AnalyticsController::TrackPlayerRatingLog(int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackPlayerRatingReviewFlow(Text, Text, bool) { NOT_BUILT_YET(); }
void AnalyticsController::TrackSlingshotGameStart(int, int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackSlingshotGameFinish(int, int, int, int, int, int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackSlingshotButtonPressed(int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackSlingshotTryAgain(int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackSlingshotEndOfEventPopupShown(int, bool, Text) { NOT_BUILT_YET(); }
void AnalyticsController::TrackSlingshotEndOfEventPopupContinue(int, bool, Text) { NOT_BUILT_YET(); }
void AnalyticsController::TrackSlingshotFtueStep(Text, Text, int, int) { NOT_BUILT_YET(); }

}  // namespace flumeway
