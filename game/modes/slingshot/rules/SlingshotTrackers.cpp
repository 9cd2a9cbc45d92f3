#include "game/modes/slingshot/rules/SlingshotTrackers.h"

#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/modes/slingshot/rules/SlingshotDifficultyManager.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

int SlingshotEventsTracker::SlingshotFlyingTimeMiliseconds() const { return RoundToInt(_slingshotFlyingTime * 1000); }

void SlingshotEventsTracker::TrackSlingshotButtonPressed() const {
    AnalyticsController::TrackSlingshotButtonPressed(TotalNumAttempts.Value());
}

void SlingshotEventsTracker::TrackSlingshotGameStart() {
    RestartFlyingTime();
    IncreaseNumAttempts();
    AnalyticsController::TrackSlingshotGameStart(_difficultyManager.CurrentDifficultyLevel() + 1,
                                                 TotalNumAttempts.Value());
}

void SlingshotEventsTracker::TrackSlingshotGameFinish(int totalDistance, int completionPercentage) const {
    AnalyticsController::TrackSlingshotGameFinish(
        _difficultyManager.CurrentDifficultyLevel() + 1, TotalNumAttempts.Value(), SlingshotFlyingTimeMiliseconds(),
        _difficultyManager.IsCurrentObjectiveReached, totalDistance, completionPercentage);
}

void SlingshotEventsTracker::TrackSlingshotGameRestart() const {
    AnalyticsController::TrackSlingshotTryAgain(TotalNumAttempts.Value());
}

void SlingshotFsCadenceTracker::SetJumpCount(int value) { jumpCount.SetValue(Max(value, 0)); }

void SlingshotFsCadenceTracker::PersistJumpCount() { PlayerPrefsFlush::RequestFlush(); }

bool SlingshotFsCadenceTracker::IsEligible(const SlingshotRemoteConfig& config) const {
    return config.FsAfterXJumps > 0 && config.FsAfterXJumpsCooldown > 0 && JumpCount() >= config.FsAfterXJumps &&
           (DateTime::UtcNow() - lastFsTime).ticks / TimeSpan::TicksPerSecond >= config.FsAfterXJumpsCooldown;
}

}  // namespace flumeway
