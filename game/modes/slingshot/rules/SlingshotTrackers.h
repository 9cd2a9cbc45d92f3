// What is counted of the player's shots: for analytics, and for spacing advertisements.
#pragma once

#include "engine/core/DateTime.h"
#include "game/foundation/data/PlayerPrefsVar.h"

namespace flumeway {

class SlingshotDifficultyManager;
struct SlingshotRemoteConfig;

class SlingshotEventsTracker {
public:
    explicit SlingshotEventsTracker(const SlingshotDifficultyManager& difficulty) : _difficultyManager(difficulty) {}

    const PlayerPrefsInt TotalNumAttempts{"SlingshotTotalNumAttempts"};

    void IncreaseNumAttempts() const { TotalNumAttempts.Add(1); }
    void RestartFlyingTime() { _slingshotFlyingTime = 0; }
    void IncreaseFlyingTime(float seconds) { _slingshotFlyingTime += seconds; }
    int SlingshotFlyingTimeMiliseconds() const;

    void TrackSlingshotButtonPressed() const;
    void TrackSlingshotGameStart();  // counts the attempt
    void TrackSlingshotGameFinish(int totalDistance, int completionPercentage) const;
    void TrackSlingshotGameRestart() const;

private:
    const SlingshotDifficultyManager& _difficultyManager;
    float _slingshotFlyingTime = 0;  // seconds
};

class SlingshotFsCadenceTracker {
public:
    int JumpCount() const { return jumpCount.Value(); }
    void SetJumpCount(int value);
    void RegisterJump() { SetJumpCount(engine::CappedSum(JumpCount(), 1)); }
    static void PersistJumpCount();

    void MarkSessionStart() { lastFsTime = engine::DateTime::UtcNow(); }
    void NotifyFsShown() { lastFsTime = engine::DateTime::UtcNow(); }
    bool IsEligible(const SlingshotRemoteConfig& config) const;  // for an interstitial

private:
    const PlayerPrefsInt jumpCount{"SlingshotFsJumpCount", 0, false};
    engine::DateTime lastFsTime;
};

}  // namespace flumeway
