/*
 * Spaces out the saves of the preferences. RequestFlush saves at once or leaves one task waiting
 * for the rest of the interval, and further requests join that task. FlushNow notes the time and
 * frame that the other methods judge by.
 */
#include "game/foundation/data/PlayerPrefsFlush.h"

#include "engine/core/Static.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "game/foundation/data/DateTimeExtensions.h"
#include "game/foundation/data/RealDateTime.h"

namespace flumeway {

using namespace engine;

FIELDS(PlayerPrefsFlushLifecycle)

namespace {

struct State {
    // Zero lies far more than five seconds back, so the first request saves at once.
    int64_t lastFlushTimestamp = 0;
    int lastFlushFrame = -1;
    Task<> debounced;  // the save that is coming; over when there is none
};
Static<State> state;

Task<> FlushWhenDue() {
    while (!PlayerPrefsFlush::IsDue(state->lastFlushTimestamp)) {
        const int64_t passed = PlayerPrefsFlush::GetNowTimestamp() - state->lastFlushTimestamp;
        // With 2 seconds passed it waits 3. The loop then asks again, since the wait and the clock
        // may not agree to the second.
        co_await Seconds(double(PlayerPrefsFlush::FLUSH_DEBOUNCE_SECONDS - passed));
    }
    PlayerPrefsFlush::FlushNow();
}

}  // namespace

void PlayerPrefsFlush::RequestFlush() {
    if (IsDue(state->lastFlushTimestamp)) FlushNow();
    else if (state->debounced.IsOver()) state->debounced = FlushWhenDue();
}

void PlayerPrefsFlush::FlushNow() {
    // This save covers what the waiting task was for, so the task is dropped rather than left to
    // save again.
    std::exchange(state->debounced, {}).Cancel();
    state->lastFlushTimestamp = GetNowTimestamp();
    state->lastFlushFrame = Loop::FrameNumber();
    Preferences::Save();
}

void PlayerPrefsFlush::FlushToDisk() {
    // When several callers flush in the same frame, such as on a pause, only the write to disk is
    // repeated.
    if (!HasFlushedThisFrame()) FlushNow();
    Preferences::SaveNow();
}

bool PlayerPrefsFlush::HasFlushedThisFrame() { return state->lastFlushFrame == Loop::FrameNumber(); }
int64_t PlayerPrefsFlush::GetNowTimestamp() { return int64_t(Extentions::ToUnixTimestamp(RealDateTime::LocalNow())); }

bool PlayerPrefsFlush::IsDue(int64_t last) {
    const int64_t passed = GetNowTimestamp() - last;
    return passed < 0 || passed >= FLUSH_DEBOUNCE_SECONDS;
}

void PlayerPrefsFlushLifecycle::OnCreate() { Scenes::KeepAcrossLoads(Owner()); }
void PlayerPrefsFlushLifecycle::OnApplicationPause(bool paused) {
    if (paused) PlayerPrefsFlush::FlushToDisk();
}
void PlayerPrefsFlushLifecycle::OnApplicationQuit() { PlayerPrefsFlush::FlushToDisk(); }

}  // namespace flumeway
