#include "game/meta/shop/settings/LocalNotificationManager.h"

#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/local/NotificationCenter.h"

namespace flumeway {

using namespace engine;

FIELDS(LocalNotificationManager)

static constexpr const char* ReminderChannel = "channel_a";

static const LocalNotificationConfig& ReminderRecord() {
    return FeatureManager::Configuration().LocalNotification.Config();
}

// The remote configuration may send other texts than those that there are translations of.
static std::string InPlayersLanguage(const std::string& text) {
    return Localization::KeyExist(text) ? Localization::GetTranslation(text) : text;
}

static bool AreRemindersWanted() {
    return ReminderRecord().IsSchedulingEnabled(FeatureManager::CurrentLevel()) && DataManager::IsNotificationActive();
}

void LocalNotificationManager::OnStart() {
    if (const std::optional<std::string> id = AppWasOpenFromNotification())
        TolvexBrume::TrackCustomEventWithContext("local_notification_click" + *id);
    CancelPendingNotifications();
    NotificationCenter::RegisterChannel({ReminderChannel, "Default Channel", "Generic notifications"});
    if (AreRemindersWanted()) RequestAndSchedule();
    if (ReminderRecord().ShowPermissionOnFirstLaunch) TryRequestAuthorization();
}

void LocalNotificationManager::OnApplicationPause(bool paused) {
    if (!paused || !HasNotificationAuthorization()) return;
    CancelPendingNotifications();
    ScheduleNotificationsFromConfig();
}

void LocalNotificationManager::RequestAndSchedule() {
    if (HasNotificationAuthorization()) ScheduleNotificationsFromConfig();
    else TryRequestAuthorization();
}

void LocalNotificationManager::TryRequestAuthorization() {
    if (_isAuthorizationRequestPending || !CanAskForNotificationAuthorization() || HasNotificationAuthorization())
        return;
    _isAuthorizationRequestPending = true;
    const auto ask = [this] {
        TolvexBrume::TrackCustomEventWithContext("local_notification_permission_request");
        StartRoutine(RequestAuthorization());
        return true;
    };
    MainMenuTurns::Instance()->Ask(MenuTurn::Reminders,
                                   {.open = ask, .isOpen = [this] { return _isAuthorizationRequestPending; }});
}

Routine LocalNotificationManager::RequestAuthorization() {
    const auto status = NotificationCenter::RequestPermission();
    const double limit = Time::RealNow() + AUTHORIZATION_TIMEOUT_SECONDS;
    while (*status == NotificationPermission::RequestPending && Time::RealNow() <= limit) co_await NextFrame();
    _isAuthorizationRequestPending = false;
    if (*status == NotificationPermission::Denied) {
        authorization.SetValue(AUTHORIZATION_REFUSED);
        TolvexBrume::TrackCustomEventWithContext("local_notification_permission_denied");
    } else if (*status == NotificationPermission::Allowed) {
        authorization.SetValue(1);
        ScheduleNotificationsFromConfig();
        TolvexBrume::TrackCustomEventWithContext("local_notification_permission_accepted");
    }
}

void LocalNotificationManager::ScheduleNotificationsFromConfig() {
    const LocalNotificationConfig& all = ReminderRecord();
    for (size_t i = 0; i < std::min({all.Titles.size(), all.Bodies.size(), all.DelaysInMinutes.size()}); ++i)
        ScheduleNotification(InPlayersLanguage(all.Titles[i]), InPlayersLanguage(all.Bodies[i]),
                             TimeSpan::FromMinutes(all.DelaysInMinutes[i]));
    NotificationsScheduledEvent.Raise();
}

int LocalNotificationManager::ScheduleNotification(const std::string& title, const std::string& body, TimeSpan delay) {
    if (!AreRemindersWanted()) return -1;
    return NotificationCenter::Send({.title = title,
                                     .text = body,
                                     .group = "category_a",
                                     .channel = ReminderChannel,
                                     .fireTime = DateTime::Now() + delay});
}

void LocalNotificationManager::CancelPendingNotifications() { NotificationCenter::CancelAll(); }

void LocalNotificationManager::CancelNotification(int id) { NotificationCenter::Cancel(id); }

std::optional<std::string> LocalNotificationManager::AppWasOpenFromNotification() {
    const std::optional<int> id = NotificationCenter::LaunchingNotification();
    return id ? std::optional(std::to_string(*id)) : std::nullopt;
}

}  // namespace flumeway
