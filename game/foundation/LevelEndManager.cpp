/*
 * Subscribes to the race's start and completion on the EventBus and raises its own events in turn.
 */
#include "game/foundation/LevelEndManager.h"

#include "game/race/flow/EventBus.h"

namespace flumeway {

FIELDS(LevelEndManager)

void LevelEndManager::OnStart() {
    EventBus::OnRaceStart.Add(this, &LevelEndManager::OnRaceStart);
    EventBus::OnGameCompleted.Add(this, &LevelEndManager::OnGameCompleted);
}

}  // namespace flumeway
