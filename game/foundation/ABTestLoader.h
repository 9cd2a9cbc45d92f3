// The boot object of the preload scene: drives everything from the engine's start to the first screen that the player
// can use.
//
// It waits for the maker's services, reads the features' records, sets the language, loads the scenes UI and Game,
// waits for their managers, and hands over behind the loading cover. Every stretch is timed; what hangs is reported,
// and the boot goes on.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/AbTestPrefabLoader.h"
#include "game/foundation/SingletonMB.h"
#include "game/foundation/boot/BootstrapTimings.h"

namespace flumeway {

struct TolvexBrumeInitCallbackResult;

class ABTestLoader : public SingletonMB<ABTestLoader> {
    COMPONENT_TYPE(ABTestLoader, SingletonMB<ABTestLoader>)

public:
    static constexpr float TOLVEX_INIT_WATCHDOG_SECONDS = 20, MANAGERS_WAIT_WATCHDOG_SECONDS = 30,
                           MANAGERS_WAIT_MAX_STEP_SECONDS = 0.5f, BOOT_TIMEOUT_SECONDS = 5;
    engine::Ref<AbTestPrefabLoader> _prefabLoader;
    engine::LogLevel _logFilter = engine::LogLevel::Info;

    engine::Event<> OnGameLoaded;     // once, at the hand-over; see IsLoadingComplete when you come later
    static bool IsLoadingComplete();  // from the last step of loading on
    engine::Ref<AbTestPrefabLoader> PrefabLoader() const { return _prefabLoader; }

    static const std::string& Report();  // of the finished boot: milliseconds of each stretch, as JSON

    static void SetBootstrapPhase(std::string_view phase);
    static void ReportBootstrapStuck(std::string_view stage, float seconds, std::string_view detail = {});

protected:
    void OnStart() override;
    void OnDestroy() override;
    void OnApplicationPause(bool paused) override;

private:
    void OnTolvexBrumeInitFinished(const TolvexBrumeInitCallbackResult& result);
    engine::Task<> WatchTolvexInitTimeout(engine::CancelToken life);
    void StartBootstrap();
    void InitializeFeatures();
    void ApplyQualityTiers();

    engine::Task<> LoadGame(engine::CancelToken life);
    engine::Task<> LoadScenes(engine::CancelToken life);
    engine::Task<> WaitForManagers(engine::CancelToken life);
    void FinalizeLoading();
    void HandOver();
    engine::Task<> BootTimeout(engine::CancelToken life);
    void TrackBootstrapTiming(double interactableSeconds);
    void Mark(std::string_view phaseKey);

    bool _tolvexInitFinished = false, _bootstrapKicked = false, _bootDone = false, _isApplicationPaused = false;
    BootstrapTimings _bootstrapTimings;
};

}  // namespace flumeway
