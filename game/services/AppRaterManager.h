// Asks the player for a rating.
#pragma once

namespace flumeway {

struct AppRaterManager {
    static bool WasAppRaterJustTriggered(int thresholdSeconds);
};

}  // namespace flumeway
