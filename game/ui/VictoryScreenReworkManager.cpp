#include "game/ui/VictoryScreenReworkManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(VictoryScreenReworkManager)

bool VictoryScreenReworkManager::IsAvailable() const {
    NOT_BUILT_YET();
    return false;
}
void VictoryScreenReworkManager::AddKillGold(int) { NOT_BUILT_YET(); }
void VictoryScreenReworkManager::AddGlideGold(int) { NOT_BUILT_YET(); }
void VictoryScreenReworkManager::AddLandingGold(int) { NOT_BUILT_YET(); }
void VictoryScreenReworkManager::AddCollectedGold(int) { NOT_BUILT_YET(); }
void VictoryScreenReworkManager::CollectAndContinue() { NOT_BUILT_YET(); }

}  // namespace flumeway
