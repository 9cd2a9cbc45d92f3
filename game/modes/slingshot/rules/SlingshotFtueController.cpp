/*
 * Moves a new player through the first steps of the mode and remembers the step in a preference.
 * The new flow goes from FIRST_LAUNCH either straight to COMPLETED, when the pool is reached, or
 * through SHOW_UPGRADES to COMPLETED at the next launch. The older flow stores no step and relies
 * on one flag kept by the host. Moves between steps go through EnterStep, which saves, tracks and
 * announces them.
 */
#include "game/modes/slingshot/rules/SlingshotFtueController.h"

#include "game/modes/slingshot/rules/SlingshotDifficultyManager.h"
#include "game/modes/slingshot/rules/SlingshotTrackers.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

bool SlingshotFtueHost::isLegacyFtueCompleted() const { return _difficultyManager.IsFtueCompleted.Value(); }

void SlingshotFtueHost::SetLegacyFtueCompleted(bool value) { _difficultyManager.IsFtueCompleted.SetValue(value); }

void SlingshotFtueHost::TrackFtueStep(std::string_view stepName, std::string_view completedVia) {
    AnalyticsController::TrackSlingshotFtueStep(stepName, completedVia, _difficultyManager.CurrentDifficultyLevel() + 1,
                                                _eventsTracker.TotalNumAttempts.Value());
}

SlingshotFtueController::SlingshotFtueController(std::unique_ptr<ISlingshotFtueHost> host, bool isNewFlow,
                                                 std::string stepKey)
    : _host(std::move(host)), _isNewFlow(isNewFlow), storedStep(std::move(stepKey)) {}

// An earlier version stored a step 2, which is over by now.
ESlingshotFtueStep SlingshotFtueController::currentStep() const {
    using enum ESlingshotFtueStep;
    // Without a stored step the new flow falls back on the older flag too, so a player who
    // finished the older flow is not taught again.
    if (!_isNewFlow || !storedStep.HasValue()) return _host->isLegacyFtueCompleted() ? COMPLETED : FIRST_LAUNCH;
    const auto step = ESlingshotFtueStep(storedStep.Value());
    return step == FIRST_LAUNCH || step == SHOW_UPGRADES ? step : COMPLETED;
}

void SlingshotFtueController::EnterStep(ESlingshotFtueStep step, std::string_view completedVia) {
    // The step must be stored first: isLaunchStep and isUpgradeStep below read it back to choose
    // the tracked name, and so may the listeners of onStepChanged.
    storedStep.SetValue(int(step));
    _host->TrackFtueStep(isLaunchStep()    ? "first_launch"
                         : isUpgradeStep() ? "show_upgrades"
                                           : "completed",
                         completedVia);
    onStepChanged.Raise();
}

void SlingshotFtueController::EnsureStarted() {
    if (!_isNewFlow || storedStep.HasValue()) return;
    // Nothing is stored yet, so isCompleted answers from the older flag here. Such a player gets
    // COMPLETED written without a tracked step or an event.
    if (isCompleted()) storedStep.SetValue(int(ESlingshotFtueStep::COMPLETED));
    else EnterStep(ESlingshotFtueStep::FIRST_LAUNCH);
}

void SlingshotFtueController::OnLaunched() {
    if (!_isNewFlow) _host->SetLegacyFtueCompleted(true);
    else if (isUpgradeStep()) EnterStep(ESlingshotFtueStep::COMPLETED, "next_launch");
}

void SlingshotFtueController::OnRunFinished(bool poolReached) {
    if (!_isNewFlow || !isLaunchStep()) return;
    // A miss only notes that the upgrade step is due; the step itself waits until the end popup is
    // closed.
    _hasPendingShowUpgrades = !poolReached;
    if (poolReached) EnterStep(ESlingshotFtueStep::COMPLETED, "lucky_shot");
}

void SlingshotFtueController::OnEndPopupClosed() {
    // The exchange clears the note whatever the step is, so closing the popup again cannot enter
    // the step twice.
    if (std::exchange(_hasPendingShowUpgrades, false) && isLaunchStep()) EnterStep(ESlingshotFtueStep::SHOW_UPGRADES);
}

void SlingshotFtueController::Reset() {
    _hasPendingShowUpgrades = false;
    storedStep.Clean();
    _host->SetLegacyFtueCompleted(false);
}

}  // namespace flumeway
