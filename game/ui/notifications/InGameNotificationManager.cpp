/*
 * Registers the manager's view reference as a field; the view base has none.
 */
#include "game/ui/notifications/InGameNotificationManager.h"

namespace flumeway {

FIELDS(NotificationViewBase)
FIELDS(InGameNotificationManager, _newNotificationView)

}  // namespace flumeway
