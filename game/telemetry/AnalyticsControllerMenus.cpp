// Events of the menus, of offers and of the wish for a rating.
#include "game/services/AnalyticsController.h"

namespace flumeway {

void AnalyticsController::TrackSpecialOfferPromptShown(int raceIndex) {
    Track(SpecialOfferPromptShown, {{"race_index", raceIndex}});
}
void AnalyticsController::TrackSpecialOfferPromptBought(int raceIndex) {
    Track(SpecialOfferPromptBought, {{"race_index", raceIndex}});
}
void AnalyticsController::TrackCardOfferOnCardsScreenClicked(int raceIndex) {
    Track(CardOfferOnCardsScreenClicked, {{"race_index", raceIndex}});
}
void AnalyticsController::CardDealPurchased(Text cardId, int raceIndex) {
    Track("card_deal_purchased", {{"card_id", cardId}, {"race_index", raceIndex}});
}

void AnalyticsController::TrackEventUserEnrolled(Text popupName, bool enrolled) {
    Track("event_user_enroll", {{"popup_name", popupName}, {"enrolled", enrolled}});
}
void AnalyticsController::TrackEventFinished(Text screenName, int starsResult, Text opponentsResults) {
    Track("event_finished",
          {{"stars_result", starsResult}, {"screen_name", screenName}, {"stars_result_opponents", opponentsResults}});
}
void AnalyticsController::TrackRvMeterMultiplierUsed(int multiplier, int coinsValue) {
    Track("rv_meter_multiplier_used", {{"multiplier", multiplier}, {"coins_value", coinsValue}});
}
void AnalyticsController::TrackAvatarChanged() { Track("avatar_changed"); }
void AnalyticsController::TrackNavigationTabSelected(Text tabId) { Track("tab_opened", {{"tab_id", tabId}}); }
void AnalyticsController::TrackAgeEntered(Text ageEntered) { Track(AgeInquiry, {{"age_number", ageEntered}}); }

void AnalyticsController::TrackPlayerRatingPopupShown() { Track("player_rating_popup_shown"); }
void AnalyticsController::TrackPlayerRatingLog(int rating) { Track("player_rating_log", {{"rating", rating}}); }
void AnalyticsController::TrackPlayerRatingReviewFlow(Text outcome, Text detail, bool storeFallbackOpened) {
    Track("player_rating_review_flow",
          {{"outcome", outcome}, {"detail", detail}, {"store_fallback_opened", storeFallbackOpened}});
}

}  // namespace flumeway
