// The events of the slingshot mode.
#include "game/foundation/texts/PlainText.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

namespace {

void SendSlingshotEvent(std::string_view name, int numAttempts, std::vector<Json::Member> values = {}) {
    Json context = AnalyticsController::GetSlingshotDefaultContext(numAttempts);
    for (Json::Member& value : values) context.Set(value.first, std::move(value.second));
    AnalyticsController::Track(name, {}, std::move(context));
}

void TrackSlingshotEndOfEventPopupAction(int numAttempts, bool hasReward, std::string_view rewardSkinId,
                                         std::string_view eventName) {
    std::vector<Json::Member> values{{"reward_variant", hasReward ? "earned" : "no_reward"}};
    if (hasReward && !PlainText::IsBlank(rewardSkinId))
        values.emplace_back("reward_skin_id", PlainText::Trim(rewardSkinId));
    SendSlingshotEvent(eventName, numAttempts, std::move(values));
}

}  // namespace

Json AnalyticsController::GetSlingshotDefaultContext(int numAttempts) {
    Json context = GetDefaultContext();
    context.Set("game_count", numAttempts);
    context.Set("tickets_balance", CurrencyManager::Instance()->GetBalance(CurrencyType::SlingshotTicket));
    return context;
}

void AnalyticsController::TrackSlingshotGameStart(int slingshotLevel, int numAttempts) {
    SendSlingshotEvent("slingshot_game_start", numAttempts, {{"slingshot_level", slingshotLevel}});
}

void AnalyticsController::TrackSlingshotGameFinish(int slingshotLevel, int numAttempts, int gameLengthMiliSeconds,
                                                   int objectiveReached, int distanceReached,
                                                   int completionPercentage) {
    SendSlingshotEvent("slingshot_game_finish", numAttempts,
                       {{"slingshot_level", slingshotLevel},
                        {"game_length", gameLengthMiliSeconds},
                        {"pool_landed", objectiveReached},
                        {"total_level_distance", distanceReached},
                        {"percentage_completion", completionPercentage}});
}

void AnalyticsController::TrackSlingshotButtonPressed(int numAttempts) {
    SendSlingshotEvent("slingshot_button_pressed", numAttempts);
}

void AnalyticsController::TrackSlingshotTryAgain(int numAttempts) {
    SendSlingshotEvent("slingshot_try_again", numAttempts);
}

void AnalyticsController::TrackSlingshotEndOfEventPopupShown(int numAttempts, bool hasReward, Text rewardSkinId) {
    TrackSlingshotEndOfEventPopupAction(numAttempts, hasReward, rewardSkinId, "slingshot_end_of_event_popup_shown");
}

void AnalyticsController::TrackSlingshotEndOfEventPopupContinue(int numAttempts, bool hasReward, Text rewardSkinId) {
    TrackSlingshotEndOfEventPopupAction(numAttempts, hasReward, rewardSkinId, "slingshot_end_of_event_popup_continue");
}

void AnalyticsController::TrackSlingshotFtueStep(Text step, Text completedVia, int slingshotLevel, int numAttempts) {
    std::vector<Json::Member> values{{"slingshot_level", slingshotLevel}, {"step", step}};
    if (!completedVia.empty()) values.emplace_back("completed_via", completedVia);
    SendSlingshotEvent("slingshot_ftue_step", numAttempts, std::move(values));
}

}  // namespace flumeway
