#include "game/sdk/analytics/QirReporter.h"

#include "engine/core/FormatCulture.h"
#include "engine/data/JsonWithKinds.h"
#include "engine/data/Preferences.h"
#include "engine/input/Screen.h"
#include "engine/system/Machine.h"
#include "engine/system/WebRequest.h"
#include "game/foundation/GameVersion.h"
#include "game/sdk/IPrivacyCore.h"
#include "game/sdk/analytics/Tracker.h"
#include "game/sdk/core/AppInfo.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/core/TolvexBrumeServices.h"

#include <sys/utsname.h>
#include <unistd.h>

namespace flumeway {

using namespace engine;

QirReporter::QirReporter(AnalyticsManager& analytics) : analytics(analytics) {
    utsname system{};
    uname(&system);
    parameters = {.sdkVersion = AppInfo::SdkVersion,
                  .bundleId = AppInfo::BundleId,
                  .appVersion = GameVersion,
                  .locale = Culture::DeviceName(),
                  .appOpenCount = analytics.AppLaunchCount(),
                  .osVersion = system.release,
                  .manufacturer = "unknown",
                  .model = system.machine,
                  .developerDeviceId = AppInfo::DeviceUniqueIdentifier(),
                  .platform = ToLower(Machine::Platform()),
                  .advertisingId = "00000000-0000-0000-0000-000000000000",
                  .trackingKey = AnalyticsSettings::TrackingKey(),
                  .firstAppLaunchDate = DateTimeExtension::ToIsoFormat(analytics.FirstAppLaunchDate())};
    const Ref<AnalyticsSettings> settings = AnalyticsSettings::Load();
    if (settings && !settings->Gateway().empty() && parameters.trackingKey.empty())
        Log::Error("No events are sent: their service wants them signed, and FLUMEWAY_TRACKING_KEY is not set");
    analytics.EventTracked.Add(this, &QirReporter::Report);
    Configure();
}

void QirReporter::Configure() {
    const Ref<AnalyticsSettings> settings = AnalyticsSettings::Load();
    isTracking = settings && access(Preferences::Folder().c_str(), W_OK) == 0;
    if (!isTracking) return;
    Tracker::Initialise(TolvexBrume::GetItemOrDefault<AnalyticsConfig>(), settings->ProxyServer,
                        parameters.trackingKey.empty() ? "" : settings->Gateway());
    parameters.gamingId = stickyIds.Read();
    FollowConsent();
}

void QirReporter::FollowConsent() {
    const IPrivacyCore& privacy = TolvexBrumeServices::Get<IPrivacyCore>();
    parameters.adsConsentGiven = privacy.AdsConsentGranted();
    parameters.analyticsConsentGiven = privacy.AnalyticsConsentGranted();
    if (parameters.analyticsConsentGiven) Tracker::Start();
    else Tracker::Forget();
}

void QirReporter::OnApplicationPause(bool paused) {
    if (paused) Tracker::FlushPendingEvents();
}

void QirReporter::Report(const AnalyticsEvent& event) {
    const bool isOurs =
        event.providers.empty() || std::ranges::count(event.providers, AnalyticsProvider::TolvexAnalytics);
    if (!isTracking || !isOurs || !parameters.analyticsConsentGiven) return;
    parameters.userId = AnalyticsUserIdHelper::GetUserId();
    parameters.userGameCount = analytics.GameCount();
    parameters.attributionUserId = analytics.AttributionUserId;
    parameters.connectivity = Web::IsOnline() ? "online" : "offline";
    parameters.screenResolution = std::to_string(Screen::Width()) + "x" + std::to_string(Screen::Height());
    if (event.name == "game_start") parameters.currentLevel = event.data["level"].AsText();
    Json context = analytics.SessionContext();
    for (size_t i = 0; i < event.context.Keys().size(); ++i) context.Set(event.context.Keys()[i], event.context[i]);
    QirEvent::Create({.name = event.name,
                      .data = event.data.Size() ? DictionaryExtension::ToJson(event.data) : "",
                      .context = context.Size() ? ToTextWithKinds(context) : "",
                      .type = event.type},
                     parameters, analytics.Session(), &Tracker::TrackEvent);
}

}  // namespace flumeway
