#include "game/race/flow/phases/RaceTimingTracker.h"

namespace flumeway {

using State = RaceTimingTracker::RaceTimingState;

// A pause can be asked for again; going on only ends a pause of our own.
void RaceTimingTracker::SetSdkTimerPaused(bool paused) {
    if (!paused && !isSdkTimerPaused) return;
    isSdkTimerPaused = paused;
    if (setSdkTimerPaused) setSdkTimerPaused(paused);
}

void RaceTimingTracker::StartAgain(RaceTimingState next) {
    OnTubeSeconds = InAirSeconds = 0;
    state = next;
}

void RaceTimingTracker::Reset() { StartAgain(State::Idle); }

void RaceTimingTracker::PrepareForRace() {
    StartAgain(State::Waiting);
    SetSdkTimerPaused(true);
}

void RaceTimingTracker::Begin() {
    if (state == State::Running || state == State::Paused) return;
    if (state == State::Ended) return StartAgain(State::Running);
    state = State::Running;
    SetSdkTimerPaused(false);
}

void RaceTimingTracker::Pause() {
    if (state != State::Running) return;
    state = State::Paused;
    SetSdkTimerPaused(true);
}

void RaceTimingTracker::Resume() {
    if (state != State::Paused) return;
    state = State::Running;
    SetSdkTimerPaused(false);
}

void RaceTimingTracker::End() {
    if (state == State::Ended) return;
    state = State::Ended;
    SetSdkTimerPaused(false);
}

void RaceTimingTracker::Tick(float seconds, bool isOnTube) {
    if (state == State::Running && seconds > 0) (isOnTube ? OnTubeSeconds : InAirSeconds) += seconds;
}

void RaceTimingTracker::ReassertSdkPause() {
    if (isSdkTimerPaused) SetSdkTimerPaused(true);
}

}  // namespace flumeway
