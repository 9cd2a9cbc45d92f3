// Events that nothing sends yet.
#include "game/services/AnalyticsController.h"

namespace flumeway {

using engine::Json;

void AnalyticsController::TrackChestRoomKeySpawned(int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackChestRoomKeyCollected(int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackChestRoomPanelView(EChestRoomOpenSource, int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackChestRoomChestOpened(int, ChestRoomChestRewardType, int, Text, const ChestroomConfig&,
                                                    int, bool, EChestRoomKeysSource, int) {
    NOT_BUILT_YET();
}
void AnalyticsController::TrackChestRoomKeysRefilled(int, int, int, int) { NOT_BUILT_YET(); }
void AnalyticsController::TrackChestRoomClosed(int, int, int, int, int, EChestRoomClosedBy) { NOT_BUILT_YET(); }

}  // namespace flumeway
