// What testers change by hand.
#pragma once

#include "game/foundation/data/PlayerPrefsVar.h"

namespace flumeway {

class CheatsManager {
public:
    // They shift the game's clock, also after a restart, until they are changed.
    inline static const PlayerPrefsFloat RealTimeOffsetHours{"CheatsManager_RealTimeOffsetHours", 0, true};
    inline static const PlayerPrefsFloat RealTimeOffsetMinutes{"CheatsManager_RealTimeOffsetMinutes", 0, true};
    inline static const PlayerPrefsFloat RealTimeOffsetSeconds{"CheatsManager_RealTimeOffsetSeconds", 0, true};
};

}  // namespace flumeway
