#include "game/debug/RaceGameplayUiDebugVisibility.h"

#include "engine/core/Log.h"

namespace flumeway {

void RaceGameplayUiDebugVisibility::Refresh() { NOT_BUILT_YET(); }
void RaceGameplayUiDebugVisibility::NotifyNormalCupDeathStarted() { NOT_BUILT_YET(); }
void RaceGameplayUiDebugVisibility::ClearNormalCupDeathTransition() { NOT_BUILT_YET(); }
bool RaceGameplayUiDebugVisibility::IsHidingActive() {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
