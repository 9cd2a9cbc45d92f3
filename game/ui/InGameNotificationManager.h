// Short messages during a race.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class InGameNotificationManager : public SingletonMB<InGameNotificationManager> {
    COMPONENT_TYPE(InGameNotificationManager, SingletonMB<InGameNotificationManager>)

public:
    bool NotificationView() const;  // there is one
    void ShowCoins(int count, int flightTotal);  // the total of the flight: 0 on the slide
};

}  // namespace flumeway
