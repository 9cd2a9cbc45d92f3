/*
 * Appends each event as JSON to a file and uploads the files from a timer thread. Events enter
 * through Save, which drops those that the configuration does not enable. Each tick that is due
 * runs SendQueuedFiles, which closes the files and then deletes, uploads or puts back each one.
 * The answer to an upload arrives in the callback of SendFile, which sets the backoff that later
 * ticks count against. Initialise has to come first: until it has published a configuration,
 * events are refused with an error and the timer does not start.
 */
#include "game/sdk/analytics/Tracker.h"

#include "engine/core/Format.h"
#include "engine/core/Static.h"
#include "engine/data/Preferences.h"
#include "game/sdk/analytics/AnalyticsApi.h"
#include "game/sdk/analytics/AnalyticsLogger.h"
#include "game/sdk/analytics/AnalyticsSettings.h"
#include "game/sdk/analytics/EventFiles.h"
#include "game/sdk/core/AppInfo.h"
#include "game/sdk/core/UnityThreadExecutor.h"

#include <condition_variable>
#include <thread>

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view TrackerTag = "Tracker";

// Not changed once published: Initialise makes a new one, and a thread in the middle of its work
// keeps the one that it took.
struct TrackerConfig {
    std::chrono::seconds period;
    EventFiles::Limits limits;
    std::vector<std::string> enabledEvents;
    int lifeTimeInDays;
};

// Does something again and again, each time after a pause, until it is stopped.
class Timer {
public:
    ~Timer() { Stop(); }
    bool IsRunning() const { return thread.joinable(); }
    // Only for a timer that does not run, since assigning to a joinable std::thread ends the
    // program. The wait gives false when the pause has passed, which leads to work, and true once
    // stopped, which ends the loop. The lock is open during work, so Stop can set its flag
    // meanwhile.
    void Start(std::chrono::seconds pause, void (*work)()) {
        isStopped = false;
        thread = std::thread([this, pause, work] {
            for (std::unique_lock guard(lock); !alarm.wait_for(guard, pause, [&] { return isStopped; });) {
                guard.unlock();
                work();
                guard.lock();
            }
        });
    }
    void Stop() {  // what it does just now is finished first
        if (!IsRunning()) return;
        {
            const std::lock_guard guard(lock);
            isStopped = true;
        }
        alarm.notify_all();
        thread.join();
    }

private:
    std::mutex lock;
    std::condition_variable alarm;
    bool isStopped = false;
    std::thread thread;
};

struct Tracking {
    std::mutex configLock;
    std::shared_ptr<const TrackerConfig> _config;  // none before Initialise
    std::unique_ptr<EventFiles> files;             // there whenever the configuration is
    Timer _sendEventsTimer;
    std::atomic<int> _currentSendingCount = 0;  // ticks since the last send
    std::atomic<int> _suspendSending = 0;       // ticks between two sends
};
Static<Tracking> tracking;

std::shared_ptr<const TrackerConfig> CurrentConfig() {
    const std::lock_guard guard(tracking->configLock);
    return tracking->_config;
}

// Doubles the ticks between sends, from 0 to 2, 4, 8 and at most 16. Each file kept counts, so
// three in one round lead from 0 to 8. If another thread changes the value in between, the
// exchange fails, reloads it and the sum is done again.
void IncreaseSendBackoff() {
    int now = tracking->_suspendSending;
    while (!tracking->_suspendSending.compare_exchange_weak(
        now, std::clamp(now * 2, 2, Tracker::MAX_SUSPEND_SENDING_COUNT))) {}
}

void KeepForLater(const std::string& path) {
    IncreaseSendBackoff();
    tracking->files->PutBack(path);
}

void SendFile(const std::string& path) {
    const EventFiles::Content content = EventFiles::Read(path);
    if (content.malformed > 0)
        UnityThreadExecutor::Execute([count = content.malformed, name = path.substr(path.rfind('/') + 1)] {
            AnalyticsLogger::WrappedLog(TrackerTag, Format("Dropped {0} malformed line(s) from '{1}'", count, name));
        });
    // Nothing is uploaded without events. A file of malformed lines alone is deleted, since
    // another try would find no more in it.
    if (content.events.empty()) {
        if (content.malformed > 0) EventFiles::Delete(path);
        return;
    }
    // The callback holds its own copies of path and events, as it may outlive this call. Status
    // 400 is looked at first: the same content would be refused again, so that file is not kept.
    // Other failures put the file back and slow the sending down; a success ends the backoff at
    // once.
    AnalyticsApi::SendEvents(content.events, AppInfo::BundleId,
                             [path, events = content.events](bool succeeded, std::optional<int> status) {
                                 if (status == 400) return QirRejectedEventFileHandler::HandleBadRequest(path, events);
                                 if (!succeeded) return KeepForLater(path);
                                 tracking->_suspendSending = 0;
                                 EventFiles::Delete(path);
                             });
}

// Age is checked before the gateway, so files expire even where nothing can be sent. Each file has
// its own try, so that one failure does not hold up the rest.
void SendQueuedFiles() {
    const auto config = CurrentConfig();
    if (!config) return;
    const bool hasGateway = !AnalyticsApi::AnalyticsGatewayUrl().empty();
    for (const std::string& path : tracking->files->CloseAndTakeAll()) {
        try {
            if (EventFiles::IsOlderThan(path, config->lifeTimeInDays)) EventFiles::Delete(path);
            else if (hasGateway) SendFile(path);
            else KeepForLater(path);
        } catch (...) { LogTrackerFailure(std::current_exception()); }
    }
}

// An empty list of enabled events lets every event through; with only "a" in it, "b" is dropped
// before any JSON is made. Failures in writing are logged and do not reach the caller.
template <class AnyEvent>
void Save(const std::string& name, const AnyEvent& event) {
    const auto config = CurrentConfig();
    if (!config)
        return UnityThreadExecutor::Execute([name] {
            AnalyticsLogger::WrappedLogError(TrackerTag,
                                             "Can't track event: " + name + " because the Tracker is not initialised");
        });
    if (!config->enabledEvents.empty() && !std::ranges::count(config->enabledEvents, name))
        return UnityThreadExecutor::Execute(
            [name] { AnalyticsLogger::WrappedLog(TrackerTag, "Event ignored: " + name); });
    try {
        tracking->files->Append(event.ToJson(), config->limits);
    } catch (...) { LogTrackerFailure(std::current_exception()); }
}

}  // namespace

std::string Tracker::SaveFolder() { return Preferences::Folder() + "/TolvexAnalyticsSDK/"; }

// Stop waits for a running tick, so none sees the gateway, the proxy and the counters half
// replaced.
void Tracker::Initialise(const IConfig& configuration, std::string proxyServer, std::string gatewayUrl) {
    UnityThreadExecutor::Initialize();
    Stop();
    AnalyticsApi::SetAnalyticsGatewayUrl(std::move(gatewayUrl));
    AnalyticsApi::SetProxyServer(std::move(proxyServer));
    tracking->_suspendSending = tracking->_currentSendingCount = 0;
    // Made before the configuration is published, because other threads take a configuration as
    // proof that the files are there. A second call keeps the object, which they may be using.
    if (!tracking->files) tracking->files = std::make_unique<EventFiles>(SaveFolder());
    {
        const std::lock_guard guard(tracking->configLock);
        // A period of 0 or less becomes 1 second; without it the timer would run with no pause.
        tracking->_config = std::make_shared<TrackerConfig>(TrackerConfig{
            .period = std::chrono::seconds(std::max(configuration.GetSenderWaitIntervalSeconds(), 1)),
            .limits = {configuration.GetMaxNumberOfEventsPerFile(), configuration.GetFileIntervalInSeconds()},
            .enabledEvents = configuration.EnabledEvents(),
            .lifeTimeInDays = configuration.GetEventLifeTimeInDays()});
    }
    Start();
}

// Does nothing while the timer runs; a new period therefore needs Stop first, as in Initialise.
void Tracker::Start() {
    const auto config = CurrentConfig();
    if (!config || tracking->_sendEventsTimer.IsRunning()) return;
    tracking->_sendEventsTimer.Start(config->period, &Tracker::Tick);
}

// Must not be called from within a tick, which would then wait for its own thread. The
// configuration stays, so events are still saved and Start can go on.
void Tracker::Stop() { tracking->_sendEventsTimer.Stop(); }

// The timer ends first, so that no tick takes files while they are being deleted.
void Tracker::Forget() {
    Stop();
    AnalyticsApi::Shutdown();
    if (!CurrentConfig()) return;
    for (const std::string& path : tracking->files->CloseAndTakeAll()) EventFiles::Delete(path);
}

// The flush comes last, so it also covers events tracked while Stop waited for a tick.
void Tracker::Shutdown() {
    Stop();
    AnalyticsApi::Shutdown();
    FlushPendingEvents();
}

void Tracker::TrackEvent(const QirEvent& event) { Save(event.GetName(), event); }
void Tracker::TrackEventOptimized(const PersistableAnalyticsEvent& event) { Save(event.name, event); }

void Tracker::FlushPendingEvents() {
    if (CurrentConfig()) tracking->files->Flush();
}

// With a backoff of 4, the counts 1, 2 and 3 return and 4 sends; with 0 every tick sends. The
// count returns to 0 only after a round that did not throw. Nothing may escape from here, since an
// exception that leaves a thread's function ends the program.
void Tracker::Tick() {
    try {
        if (++tracking->_currentSendingCount < tracking->_suspendSending) return;
        SendQueuedFiles();
        tracking->_currentSendingCount = 0;
    } catch (...) {
        UnityThreadExecutor::Execute([failure = std::current_exception()] {
            AnalyticsLogger::WrappedCustomLogException(TrackerTag, failure);
            AnalyticsLogger::WrappedCustomLogException(failure);
        });
    }
}

// An event that does not end in "}" is no whole JSON object, which hints that it was cut off while
// being written. The file is deleted only after the error is logged.
void QirRejectedEventFileHandler::HandleBadRequest(const std::string& path, const std::vector<std::string>& events) {
    const bool isTruncationLikely =
        std::ranges::any_of(events, [](const std::string& event) { return !event.ends_with("}"); });
    UnityThreadExecutor::Execute([path, total = events.size(), isTruncationLikely] {
        AnalyticsLogger::WrappedLogError(
            TrackerTag, Format("QIR rejected the event file (total={0} truncation_likely={1}). Please check the events "
                               "console for more information.",
                               total, isTruncationLikely));
        EventFiles::Delete(path);
    });
}

}  // namespace flumeway
