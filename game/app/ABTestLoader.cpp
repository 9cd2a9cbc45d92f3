#include "game/foundation/ABTestLoader.h"

#include "engine/core/Time.h"
#include "engine/data/Json.h"
#include "engine/input/Screen.h"
#include "engine/picture/Environment.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Loop.h"
#include "game/foundation/BackgroundLoadingPriorityScope.h"
#include "game/foundation/LanguageManager.h"
#include "game/foundation/boot/ForegroundElapsedTimer.h"
#include "game/meta/cups/seasons/SeasonManager.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/presentation/quality/QualityController.h"
#include "game/presentation/quality/RenderPipelineSwitch.h"
#include "game/presentation/world/EnvironmentVisualManager.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/rivals/BotManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AchievementsHelper.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/UIManager.h"

namespace engine {
ENUM_NAMES(LogLevel, Debug, Info, Warning, Error, Exception, None)
}

namespace flumeway {

using namespace engine;

FIELDS(ABTestLoader, _prefabLoader, _logFilter)

namespace {

Static<bool> isLoadingComplete;
Static<std::string> _lastBootstrapPhase{"none"}, report;

}  // namespace

bool ABTestLoader::IsLoadingComplete() { return *isLoadingComplete; }
const std::string& ABTestLoader::Report() { return *report; }
void ABTestLoader::Mark(std::string_view phaseKey) { _bootstrapTimings.Mark(phaseKey, Time::RealNow()); }

void ABTestLoader::OnStart() {
    Mark(BootstrapTimings::KEY_ENGINE_BOOT);
    Log::SetLevel(_logFilter);
    TolvexBrume::SubscribeOnInitFinishedEvent(this, &ABTestLoader::OnTolvexBrumeInitFinished);
    WatchTolvexInitTimeout(CancelToken::LifeOf(*this));
}
void ABTestLoader::OnDestroy() {
    if (!IsDuplicateInstance()) SeasonManager::StopForegroundRolloverWatch();
}
void ABTestLoader::OnApplicationPause(bool paused) {
    _isApplicationPaused = paused;
    if (paused) _bootstrapTimings.wasPaused = true;
    else SeasonManager::RecomputeOnApplicationResume();
}

void ABTestLoader::OnTolvexBrumeInitFinished(const TolvexBrumeInitCallbackResult&) {
    _tolvexInitFinished = true;
    StartBootstrap();
}
Task<> ABTestLoader::WatchTolvexInitTimeout(CancelToken) {
    do co_await UnscaledSeconds(TOLVEX_INIT_WATCHDOG_SECONDS);
    while (!Loop::HasFocus());
    if (_tolvexInitFinished || _bootstrapKicked) co_return;
    ReportBootstrapStuck("tolvex_init", TOLVEX_INIT_WATCHDOG_SECONDS);
    _bootstrapTimings.kvyWatchdog = true;
    StartBootstrap();
}

void ABTestLoader::StartBootstrap() {
    if (std::exchange(_bootstrapKicked, true)) return;
    Mark(BootstrapTimings::KEY_KVY_WAIT);
    TolvexBrume::SetCrashReportingCustomData("graphics_device_type", Graphics::ApiName());
    TolvexBrume::SetCrashReportingCustomData("graphics_device_name", Graphics::DeviceName());
    InitializeFeatures();
    ApplyQualityTiers();
    Mark(BootstrapTimings::KEY_FEATURES);
    const BackgroundLoadingPriorityScope hurry(LoadingPriority::High);
    LoadGame(CancelToken::LifeOf(*this));
}

Task<> ABTestLoader::LoadGame(CancelToken life) {
    SetBootstrapPhase("addressables");  // the catalogue of assets stands since the engine's start
    Mark(BootstrapTimings::KEY_ADDRESSABLES);

    const Task<> language = LanguageManager::ForceSetLanguageFromApplicationSystemLanguageAsync();
    co_await language;
    Mark(BootstrapTimings::KEY_LANGUAGE);

    SetBootstrapPhase("scenes_loading");
    const Task<> scenes = LoadScenes(life);
    co_await scenes;
    Mark(BootstrapTimings::KEY_SCENES);

    if (_prefabLoader) _prefabLoader->Load();
    AudioManager::Instance()->ApplyDefaultMasterVolume();
    AudioManager::Instance()->TryApplyPendingNewUserDefaultsFromLoader();
    Mark(BootstrapTimings::KEY_PREFABS);

    SetBootstrapPhase("managers_wait");
    const Task<> managers = WaitForManagers(life);
    co_await managers;
    Mark(BootstrapTimings::KEY_MANAGERS_WAIT);

    SetBootstrapPhase("preload_assets");
    BotManager::Instance()->PrewarmPool(8);
    Mark(BootstrapTimings::KEY_PRELOAD);

    SetBootstrapPhase("finalize_loading");
    FinalizeLoading();
    AchievementsHelper::Init();
}

// The game's scene wakes when the interface stands.
Task<> ABTestLoader::LoadScenes(CancelToken) {
    const SceneLoad interface = Scenes::Load("scenes/UI");
    SceneLoad game = Scenes::Load("scenes/Game", false);
    while (!interface.IsDone() || !game.IsDone()) {
        if (interface.IsDone() && game.Progress() >= 0.9f) game.AllowActivation();
        co_await NextFrame();
    }
}

Task<> ABTestLoader::WaitForManagers(CancelToken) {
    ForegroundElapsedTimer timer(MANAGERS_WAIT_MAX_STEP_SECONDS);
    timer.Reset(Time::RealNow());
    for (bool isReported = false; !UIManager::IsInitialized() || !WorldManager::IsInitialized();) {
        co_await NextFrame();
        timer.Update(Time::RealNow(), Loop::HasFocus(), _isApplicationPaused);
        if (isReported || timer.foregroundSeconds <= MANAGERS_WAIT_WATCHDOG_SECONDS) continue;
        isReported = true;
        TolvexBrume::SetCrashReportingCustomData(
            "bootstrap_timing", Format("foreground={0:F1},wall={1:F1},focused={2},paused={3}", timer.foregroundSeconds,
                                       timer.wallSeconds, Loop::HasFocus(), _isApplicationPaused));
        ReportBootstrapStuck("managers_wait", MANAGERS_WAIT_WATCHDOG_SECONDS,
                             UIManager::IsInitialized() ? "world_manager" : "ui_manager");
    }
}

void ABTestLoader::FinalizeLoading() {
    isLoadingComplete = true;
    const Task<Ref<MainMenuScreen>> menu = ScreenManager::Instance()->PreloadScreenAsync<MainMenuScreen>();
    // The cover has one condition at a time, and a new player's race may be waiting under it for its level.
    const auto isReady = [menu] {
        return menu.IsOver() &&
               (!FtueRaceHelper::ShouldAutoStartDirectRace() || GameManager::IsMainMenuTransitionFinished());
    };
    LoadingView::Show(
        [self = Ref(this)] {
            if (self) self->HandOver();
        },
        isReady, false, true, "FinalizeLoading");
    BootTimeout(CancelToken::LifeOf(*this));
}

void ABTestLoader::HandOver() {
    if (Scene* const game = Scenes::Find("Game")) Scenes::SetActive(*game);
    if (Scene* const preload = Scenes::Find("Preload")) Scenes::Unload(preload);
    _bootDone = true;
    TolvexBrume::OnGameInteractable();
    const double now = Time::RealNow();
    _bootstrapTimings.Mark(BootstrapTimings::KEY_LOADING_VIEW, now);
    SetBootstrapPhase("running");
    const Ref<WorldEnvironment> world = WorldManager::Instance()->environment;
    if (world && world->LoadedSkybox) RenderSky::Show(world->LoadedSkybox);
    OnGameLoaded.Raise();
    TrackBootstrapTiming(now);
}

Task<> ABTestLoader::BootTimeout(CancelToken) {
    co_await UnscaledSeconds(BOOT_TIMEOUT_SECONDS);
    if (!_bootDone) ReportBootstrapStuck("boot_handover", BOOT_TIMEOUT_SECONDS);
}

void ABTestLoader::TrackBootstrapTiming(double interactableSeconds) {
    std::optional<Json> context = _bootstrapTimings.TryTakeContext(
        interactableSeconds, Graphics::ApiName(), QualityController::QualityLevelName(),
        Format("{0}x{1}", Screen::Width(), Screen::Height()));
    if (!context) return;
    const std::string skipReason = RenderPipelineSwitch::SkipReason(),
                      diagnostic = RenderPipelineSwitch::TakeStartDiagnostic();
    RenderPipelineAnalytics::AddBootstrapKeys(*context, RenderPipelineSwitch::ActivePipelineName(), skipReason,
                                              RenderPipelineSwitch::FirstUrpFrameMs(), diagnostic);
    context->Set("season", SeasonManager::currentSeasonId());
    if (skipReason == "not_active") TolvexBrume::LogException(std::logic_error("[URP] not active: " + diagnostic));
    if (skipReason == "global_settings_missing")
        TolvexBrume::LogException(std::logic_error("[URP] global settings missing"));
    report = context->ToText();
    TolvexBrume::TrackCustomEventWithContext("bootstrap_timing", *context, "custom", AnalyticsController::Providers);
}

void ABTestLoader::SetBootstrapPhase(std::string_view phase) {
    *_lastBootstrapPhase = phase;
    TolvexBrume::SetCrashReportingCustomData("bootstrap_phase", phase);
}
void ABTestLoader::ReportBootstrapStuck(std::string_view stage, float seconds, std::string_view detail) {
    TolvexBrume::SetCrashReportingCustomData("bootstrap_stuck", stage);
    TolvexBrume::LogException(std::runtime_error(
        detail.empty()
            ? Format("[Bootstrap] stuck at {0} after {1:F0}s (phase={2})", stage, seconds, *_lastBootstrapPhase)
            : Format("[Bootstrap] stuck at {0} after {1:F0}s (phase={2}, {3})", stage, seconds, *_lastBootstrapPhase,
                     detail)));
    TolvexBrume::TrackCustomEventWithContext(
        "bootstrap_stuck",
        Json::Object({{"stage", stage}, {"phase", *_lastBootstrapPhase}, {"seconds", RoundToInt(seconds)}}), "custom");
}

}  // namespace flumeway
