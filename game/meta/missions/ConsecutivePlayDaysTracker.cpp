#include "game/meta/missions/ConsecutivePlayDaysTracker.h"

#include "engine/core/Log.h"

namespace flumeway {

void ConsecutivePlayDaysTracker::TryRegisterPlayDay() { NOT_BUILT_YET(); }

}  // namespace flumeway
