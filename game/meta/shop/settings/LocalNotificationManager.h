// Reminds the player of the game some time after he has left it, where he has allowed that and not switched it off.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/SingletonMB.h"
#include "game/foundation/data/PlayerPrefsVar.h"

namespace flumeway {

class LocalNotificationManager : public SingletonMB<LocalNotificationManager> {
    COMPONENT_TYPE(LocalNotificationManager, SingletonMB<LocalNotificationManager>)
public:
    static constexpr int AUTHORIZATION_REFUSED = -1;
    static constexpr double AUTHORIZATION_TIMEOUT_SECONDS = 120;

    engine::Event<> NotificationsScheduledEvent;

    bool CanAskForNotificationAuthorization() const { return authorization.Value() != AUTHORIZATION_REFUSED; }
    bool HasNotificationAuthorization() const { return authorization.Value() == 1; }
    void TryRequestAuthorization();  // schedules, once it is given
    void RequestAndSchedule();
    void ScheduleNotificationsFromConfig();
    int ScheduleNotification(const std::string& title, const std::string& body,
                             engine::TimeSpan delay);  // its id, or -1
    void CancelPendingNotifications();
    void CancelNotification(int id);
    static std::optional<std::string> AppWasOpenFromNotification();  // the id of the one that was tapped

protected:
    void OnStart() override;
    void OnApplicationPause(bool paused) override;

private:
    engine::Routine RequestAuthorization();

    PlayerPrefsInt authorization{"Local_Notification_Authorization"};
    bool _isAuthorizationRequestPending = false;
};

}  // namespace flumeway
