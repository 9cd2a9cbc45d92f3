// The first shots of a new player: pull and let go; then, after a miss, upgrade. The older flow knows the first alone.
#pragma once

#include <memory>

#include "engine/core/Event.h"
#include "game/foundation/data/PlayerPrefsVar.h"

namespace flumeway {

class SlingshotDifficultyManager;
class SlingshotEventsTracker;

// The numbers are what the preference holds, so they must not shift. 2 has to stay free, since an
// old save with it must go on reading as COMPLETED.
enum class ESlingshotFtueStep { FIRST_LAUNCH = 0, SHOW_UPGRADES = 1, COMPLETED = 3 };

// What the step logic needs from the rest of the mode; through it the controller stays independent
// of the difficulty manager and the tracker.
class ISlingshotFtueHost {
public:
    virtual ~ISlingshotFtueHost() = default;
    virtual bool isLegacyFtueCompleted() const = 0;
    virtual void SetLegacyFtueCompleted(bool value) = 0;
    virtual void TrackFtueStep(std::string_view stepName, std::string_view completedVia) = 0;
};

class SlingshotFtueHost : public ISlingshotFtueHost {
public:
    SlingshotFtueHost(SlingshotDifficultyManager& difficulty, SlingshotEventsTracker& events)
        : _difficultyManager(difficulty), _eventsTracker(events) {}

    bool isLegacyFtueCompleted() const override;
    void SetLegacyFtueCompleted(bool value) override;
    void TrackFtueStep(std::string_view stepName, std::string_view completedVia) override;

private:
    // Both are borrowed and must outlive this host, and with it the controller that owns the host.
    SlingshotDifficultyManager& _difficultyManager;
    SlingshotEventsTracker& _eventsTracker;
};

class SlingshotFtueController {
public:
    static constexpr const char* STEP_KEY = "SlingshotFtueStep";

    // The host must not be null, as currentStep and Reset call it without asking.
    SlingshotFtueController(std::unique_ptr<ISlingshotFtueHost> host, bool isNewFlow, std::string stepKey);

    // Raised by EnterStep alone. Neither Reset nor the quiet completion in EnsureStarted raises
    // it, so a view must read the step afresh after those.
    engine::Event<> onStepChanged;

    ESlingshotFtueStep currentStep() const;
    bool isCompleted() const { return currentStep() == ESlingshotFtueStep::COMPLETED; }
    bool isUpgradeStep() const { return currentStep() == ESlingshotFtueStep::SHOW_UPGRADES; }
    bool isLaunchStep() const { return currentStep() == ESlingshotFtueStep::FIRST_LAUNCH; }
    bool isFullHud() const { return !isLaunchStep(); }
    // The older flow never hides the exit, not even on the first launch.
    bool isExitHidden() const { return _isNewFlow && isLaunchStep(); }

    // A run, in this order.
    void EnsureStarted();
    void OnLaunched();
    void OnRunFinished(bool poolReached);
    void OnEndPopupClosed();

    void Reset();

private:
    void EnterStep(ESlingshotFtueStep step, std::string_view completedVia = {});

    std::unique_ptr<ISlingshotFtueHost> _host;
    bool _isNewFlow;
    PlayerPrefsInt storedStep;
    // Held in memory only. If the game closes between the end of a run and the popup's closing,
    // the stored step is still FIRST_LAUNCH and the next run decides anew.
    bool _hasPendingShowUpgrades = false;
};

}  // namespace flumeway
