#include "game/ui/InGameNotificationManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(InGameNotificationManager)

bool InGameNotificationManager::NotificationView() const {
    NOT_BUILT_YET();
    return false;
}
void InGameNotificationManager::ShowCoins(int, int) { NOT_BUILT_YET(); }

}  // namespace flumeway
