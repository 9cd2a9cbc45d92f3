// How long the player's race lasts on the slide and in the air. It also keeps the maker's game timer paused while the
// race doesn't run.
#pragma once

#include <functional>

namespace flumeway {

class RaceTimingTracker {
public:
    enum class RaceTimingState { Idle = 0, Waiting = 1, Running = 2, Paused = 3, Ended = 4 };

    explicit RaceTimingTracker(std::function<void(bool paused)> setSdkTimerPaused = nullptr)
        : setSdkTimerPaused(std::move(setSdkTimerPaused)) {}

    void Reset();
    void PrepareForRace();  // the timer runs already, the race doesn't
    void Begin();
    void Pause();
    void Resume();
    void End();
    void Tick(float seconds, bool isOnTube);
    void SetSdkTimerPaused(bool paused);
    void ReassertSdkPause();  // the application was away: the timer may have gone on

    RaceTimingState State() const { return state; }
    float OnTubeSeconds = 0, InAirSeconds = 0;

private:
    void StartAgain(RaceTimingState next);

    std::function<void(bool)> setSdkTimerPaused;
    bool isSdkTimerPaused = false;
    RaceTimingState state = RaceTimingState::Idle;
};

}  // namespace flumeway
