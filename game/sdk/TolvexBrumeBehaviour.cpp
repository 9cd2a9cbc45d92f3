/*
 * Brings the game's services up in a fixed order, then waits for the connection and tells
 * listeners how the start went. Start registers the services and creates a lasting object whose
 * component runs the coroutine Initialize, which sets up reporting and ads only when online. The
 * outcome is stored before the event is raised, so late callers can read it from InitResult. The
 * component then passes frames and pauses on to services that must be registered by that time.
 */
#include "game/sdk/TolvexBrumeBehaviour.h"

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/system/Program.h"
#include "game/sdk/CrashReportCore.h"
#include "game/sdk/IPrivacyCore.h"
#include "game/sdk/TolvexAds.h"
#include "game/sdk/TolvexDialStudioReader.h"
#include "game/sdk/adnetwork/WylMediationAdapter.h"
#include "game/sdk/adnetwork/WylWrapper.h"
#include "game/sdk/analytics/QirReporter.h"
#include "game/sdk/analytics/Tracker.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/core/LogContext.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/core/UnityThreadExecutor.h"
#include "game/sdk/local/LocalServices.h"
#include "game/sdk/rating/AppRater.h"

namespace flumeway {

using namespace engine;

FIELDS(TolvexBrumeBehaviour)

namespace {

using Callbacks = HandledAction<TolvexBrume::Result>;
Static<std::optional<TolvexBrumeInitCallbackResult>> initCallbackResult;
Static<Callbacks> initFinishedEvent(Callbacks("TolvexBrume"));

// Exceptions are reported on their own.
void CaptureEngineLog(const Log::Line& line) {
    if (line.level != LogLevel::Warning && line.level != LogLevel::Error) return;
    UnityThreadExecutor::Execute([text = line.text] {
        // TryGet gives null while no crash service is registered, and the line is then dropped.
        if (CrashReportCore* const crashes = TolvexBrumeServices::TryGet<CrashReportCore>()) crashes->Log(text);
    });
}

}  // namespace

const TolvexBrumeInitCallbackResult* TolvexBrumeBehaviour::InitResult() {
    return *initCallbackResult ? &**initCallbackResult : nullptr;
}
HandledAction<TolvexBrume::Result>& TolvexBrumeBehaviour::InitFinishedEvent() { return *initFinishedEvent; }

void TolvexBrumeBehaviour::Start() {
    const TolvexSettings& settings = TolvexSettings::Get();
    LogContext::SetOptionsOfAll(
        {.showsTime = settings.LogsTimeStamps,
         .lowest = Program::Options().allowsDebugger ? settings.DevelopmentLogVerbosity : settings.ReleaseLogVerbosity,
         .filteredCategories = settings.FilteredLogCategories});
    UnityThreadExecutor::Initialize();
    // From here until FinishLoading the last session's records are served, so a module that reads
    // them while it starts gets an answer.
    TolvexDialStudioReader::BeginLoading();
    TolvexBrumeServices::Add(std::make_shared<AnalyticsManager>());
    TolvexBrumeServices::Add(std::make_shared<TolvexAds>());
    TolvexBrumeServices::Add(std::make_shared<IPackageRegistry>());
    TolvexBrumeServices::Add(std::make_shared<AppRater>());
    IdentityPackage::OnSubsystemRegistration();
    LocalServices::Add();
    TolvexBrumeServices::Get<IPackageRegistry>().InitializeAll();
    // The reporter is built on the analytics manager, so that one has to be registered first.
    TolvexBrumeServices::Add(std::make_shared<QirReporter>(TolvexBrumeServices::Get<AnalyticsManager>()));
    TolvexBrumeServices::Get<CrashReportCore>().Initialize();
    SceneObject& object = SceneObject::Create("TolvexBrume");
    Scenes::KeepAcrossLoads(object);
    // Start can't await the returned task, so callers learn of the end through the event or
    // InitResult, not by Start returning.
    object.AddComponent<TolvexBrumeBehaviour>().Initialize();
}

Task<> TolvexBrumeBehaviour::Initialize() {
    const bool isOnline = co_await LocalServices::Connect();
    // Offline, the reader keeps serving the last session's records and neither the reporter nor
    // the ads are set up, but a result is still published below, with both success flags false.
    if (isOnline) {
        TolvexDialStudioReader::FinishLoading();
        TolvexBrumeServices::Get<QirReporter>().Configure();
        StartAds(TolvexBrumeServices::Get<IPrivacyCore>().AdsConsentGranted());
        LocalServices::Open();
    }
    const IPrivacyCore& privacy = TolvexBrumeServices::Get<IPrivacyCore>();
    *initCallbackResult = TolvexBrumeInitCallbackResult{
        .AdsConsentGranted = privacy.AdsConsentGranted(),
        .AnalyticsConsentGranted = privacy.AnalyticsConsentGranted(),
        .CountryCode = PrivacyUtils::GetLocale(),
        .AnalyticsProvidersInitializedSuccessfully = isOnline,
        .AdsInitializedSuccessfully = isOnline,
    };
    // The event is swapped for an empty one before the handlers run, so one that subscribes during
    // the call lands in the new event and isn't part of this round.
    std::exchange(*initFinishedEvent, Callbacks("TolvexBrume")).Invoke(**initCallbackResult);
}

// Initialize calls FinishLoading first, so the reader already serves this session's records when
// the mediation is chosen.
void TolvexBrumeBehaviour::StartAds(bool consent) {
    if (TolvexBrume::GetItemOrDefault<AdsMediationConfig>().Mediation == "wyl")
        return WylMediationAdapter::Start(TolvexBrumeServices::Get<TolvexAds>(), consent);
    WylMediationInitialization::OnMediationStarts(consent);
    LocalServices::StartAds();
}

void TolvexBrumeBehaviour::OnFrame() { TolvexBrumeServices::Get<AnalyticsManager>().CountFrame(Time::UnscaledDelta()); }

void TolvexBrumeBehaviour::OnCreate() {
    // logSink stays empty when the setting is off, and OnDestroy then has no sink to remove.
    if (TolvexSettings::Get().CapturesEngineLogs) logSink = Log::AddSink(&CaptureEngineLog);
}

void TolvexBrumeBehaviour::OnDestroy() {
    if (logSink) Log::RemoveSink(*logSink);
    Tracker::Shutdown();
}

void TolvexBrumeBehaviour::OnApplicationPause(bool paused) {
    TolvexBrumeServices::Get<QirReporter>().OnApplicationPause(paused);
    TolvexBrumeServices::Get<AnalyticsManager>().OnApplicationPause(paused);
}

}  // namespace flumeway
