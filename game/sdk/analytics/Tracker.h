// Keeps every event in a file and uploads the files on a timer: after failures only at every 2nd, 4th, 8th and 16th
// tick. A file goes when it is accepted, rejected as malformed, or too old. Without a gateway files only expire.
// Initialise, Start, Stop and Shutdown belong to the main thread; the rest may come from any.
#pragma once

#include "game/sdk/analytics/QirEvent.h"

namespace flumeway {

class IConfig;

class Tracker {
public:
    static constexpr int MAX_SUSPEND_SENDING_COUNT = 16;  // ticks

    static void Initialise(const IConfig& configuration, std::string proxyServer, std::string gatewayUrl);
    static void Start();
    static void Stop();
    static void Forget();    // stops, and deletes what waits
    static void Shutdown();  // at quit: flushes, and waits for no server

    static void TrackEvent(const QirEvent& event);
    static void TrackEventOptimized(const PersistableAnalyticsEvent& event);
    static void FlushPendingEvents();
    static void Tick();  // what the timer does
    static std::string SaveFolder();
};

struct QirRejectedEventFileHandler {
    static void HandleBadRequest(const std::string& path, const std::vector<std::string>& events);
};

}  // namespace flumeway
