#include "game/sdk/local/NotificationCenter.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/sdk/local/SimulatedPanel.h"

namespace flumeway {

using namespace engine;

namespace {

struct NotificationService {
    std::vector<NotificationChannel> channels;
    std::vector<DeviceNotification> scheduled;
    int lastId = 0;
};
Static<NotificationService> notifications;

}  // namespace

void NotificationCenter::RegisterChannel(NotificationChannel channel) {
    notifications->channels.push_back(std::move(channel));
}

std::shared_ptr<const NotificationPermission> NotificationCenter::RequestPermission() {
    using enum NotificationPermission;
    constexpr float SecondsUntilPutOff = 8;
    const auto status = std::make_shared<NotificationPermission>(RequestPending);
    if (const std::optional<LocalAnswer> told = LocalAnswers::Take("notifications")) {
        LocalAnswers::Give(*told, [status](bool isAllowed) { *status = isAllowed ? Allowed : Denied; });
        return status;
    }
    const auto pause = std::make_shared<TimeFactor>(0.0f);  // as under a device's own dialog
    SimulatedPanel::Show({"Notifications",
                          "bell",
                          "May Flumeway remind you of free gifts?",
                          {"Later", "Allow", "Refuse"},
                          SecondsUntilPutOff},
                         [status, pause](int choice) {
                             pause->End();
                             *status = choice == 0 ? NotRequested : choice == 1 ? Allowed : Denied;
                         });
    return status;
}

int NotificationCenter::Send(DeviceNotification notification) {
    if (!std::ranges::count(notifications->channels, notification.channel, &NotificationChannel::id)) return -1;
    notification.id = ++notifications->lastId;
    return notifications->scheduled.emplace_back(std::move(notification)).id;
}

void NotificationCenter::Cancel(int id) {
    std::erase_if(notifications->scheduled, [id](const DeviceNotification& one) { return one.id == id; });
}

void NotificationCenter::CancelAll() { notifications->scheduled.clear(); }

const std::vector<DeviceNotification>& NotificationCenter::Scheduled() { return notifications->scheduled; }

}  // namespace flumeway
