// Hands the analytics manager's events to the tracker, with what every event tells of device and player. Without the
// player's consent nothing is kept and nothing is sent.
#pragma once

#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/identity/IdentityPackage.h"

namespace flumeway {

class QirReporter {
public:
    explicit QirReporter(AnalyticsManager& analytics);
    void Configure();  // at the start, and again when the remote configuration has come
    void FollowConsent();
    void OnApplicationPause(bool paused);

private:
    void Report(const AnalyticsEvent& event);

    AnalyticsManager& analytics;
    QirEventBasicParameters parameters;
    IdentityStickyDeviceIdSource stickyIds;
    bool isTracking = false;  // false where nothing is stored
};

}  // namespace flumeway
