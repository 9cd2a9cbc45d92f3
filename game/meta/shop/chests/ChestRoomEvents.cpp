// What analytics is told of the chest room.
#include "game/meta/shop/chests/ChestroomConfig.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

void AnalyticsController::TrackChestRoomKeySpawned(int raceIndex) {
    Track(ChestKeySpawned, {{"race_index", raceIndex}});
}

void AnalyticsController::TrackChestRoomKeyCollected(int raceIndex) {
    Track(ChestKeyCollected, {{"race_index", raceIndex}});
}

void AnalyticsController::TrackChestRoomPanelView(EChestRoomOpenSource source, int keysHeld) {
    constexpr const char* Sources[] = {"race_end", "main_menu", "unknown"};
    Track("chestroom_panel_view", {{"source", Sources[int(source)]}, {"keys_held", keysHeld}});
}

void AnalyticsController::TrackChestRoomChestOpened(int pickIndex, ChestRoomChestRewardType rewardType, int rewardValue,
                                                    Text productId, const ChestroomConfig& config, int keysRemaining,
                                                    bool rvWatched, EChestRoomKeysSource keysSource, int rvRound) {
    Track("chestroom_chest_opened", {{"pick_index", pickIndex},
                                     {"reward_type", EnumName(rewardType)},
                                     {"reward_value", rewardValue},
                                     {"product_id", productId},
                                     {"tier", config.TierOf(rewardValue)},
                                     {"keys_remaining", keysRemaining},
                                     {"rv_watched", rvWatched},
                                     {"keys_source", keysSource == EChestRoomKeysSource::RV ? "rv" : "entry"},
                                     {"rv_round", rvRound}});
}

void AnalyticsController::TrackChestRoomKeysRefilled(int rvRound, int keysGranted, int keysBefore,
                                                     int chestsRemaining) {
    Track("chestroom_keys_refilled", {{"rv_round", rvRound},
                                      {"keys_granted", keysGranted},
                                      {"keys_before", keysBefore},
                                      {"chests_remaining", chestsRemaining}});
}

void AnalyticsController::TrackChestRoomClosed(int picksSpentEntry, int picksSpentRv, int rvRoundsCompleted,
                                               int keysRemaining, int durationMs, EChestRoomClosedBy closedBy) {
    constexpr const char* Reasons[] = {"programmatic", "declined_rv", "claim", "unknown"};
    Track("chestroom_closed", {{"picks_spent_entry", picksSpentEntry},
                               {"picks_spent_rv", picksSpentRv},
                               {"rv_rounds_completed", rvRoundsCompleted},
                               {"keys_remaining", keysRemaining},
                               {"duration_ms", durationMs},
                               {"closed_by", Reasons[int(closedBy)]}});
}

}  // namespace flumeway
