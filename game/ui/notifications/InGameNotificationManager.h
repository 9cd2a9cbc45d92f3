// Short messages during a race: whoever has one hands it to the view of the race's screen. There is none before that
// screen was first made.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class NotifInfo;

class NotificationViewBase : public engine::Component {
    COMPONENT_TYPE(NotificationViewBase, engine::Component)

public:
    virtual void NewNotif(const NotifInfo& info) = 0;
};

class InGameNotificationManager : public SingletonMB<InGameNotificationManager> {
    COMPONENT_TYPE(InGameNotificationManager, SingletonMB<InGameNotificationManager>)

public:
    engine::Ref<NotificationViewBase> NotificationView() const { return _newNotificationView; }
    engine::Ref<NotificationViewBase> _newNotificationView;
};

}  // namespace flumeway
