#include "game/ui/InGameNotificationManager.h"

namespace flumeway {

FIELDS(NotificationViewBase)
FIELDS(InGameNotificationManager, _newNotificationView)

}  // namespace flumeway
