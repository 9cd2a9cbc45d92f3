// Stands for the device's service of local notifications: it keeps what is scheduled, and shows nothing. The player is
// asked for his permission on a panel, unless the question "notifications" has been answered beforehand (LocalAnswers).
#pragma once

#include "engine/core/DateTime.h"

namespace flumeway {

enum class NotificationPermission {
    NotRequested,
    Allowed,
    Denied,
    DeniedDontAskAgain,
    RequestPending,
    NotificationsBlockedForApp
};

struct NotificationChannel {
    std::string id, name, description;
};

struct DeviceNotification {
    std::string title, text, group, channel;
    engine::DateTime fireTime;  // local
    int number = 1;             // on the game's icon
    bool showInForeground = true;
    int id = 0;  // given by the service
};

struct NotificationCenter {
    static void RegisterChannel(NotificationChannel channel);
    static std::shared_ptr<const NotificationPermission> RequestPermission();  // changes when the player has answered

    static int Send(DeviceNotification notification);  // its id; -1 on a channel that was not registered
    static void Cancel(int id);
    static void CancelAll();
    static const std::vector<DeviceNotification>& Scheduled();

    // The one whose tap started the game. Nothing on this machine shows any.
    static std::optional<int> LaunchingNotification() { return std::nullopt; }
};

}  // namespace flumeway
