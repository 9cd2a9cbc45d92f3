/*
 * Drives the program frame by frame and holds the state shared by that loop. RunFrame raises the
 * events and calls the hooks, waits and tweens in a fixed order, with RunPhysics nested inside it.
 * The Notify functions store what the platform reports and pass on what follows from it to sound
 * and hooks. Everything sits in one Static, so Restart puts counters, flags and event handlers
 * back to their defaults.
 */
#include "engine/scene/Loop.h"

#include "engine/async/Tween.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/SmoothMotion.h"
#include "engine/sound/Sound.h"

#include <ctime>

namespace engine {

void RunArrivals();  // Task.cpp
void DropArrivals();
bool PhysicsIsDue();  // Time.cpp
float AdvancePhysicsClock();

namespace {

struct State {
    int frame = 0, step = 0;
    bool inStep = false, paused = false, focused = true, covered = false, quit = false, headless = false;
    Event<> input, arrivals, sync, triggers, animation, picture, ended;
};
Static<State> state;

void RunPhysics() {
    // One frame may take no step or several: the physics clock decides, and each pass must advance
    // it or the loop would not end.
    while (PhysicsIsDue()) {
        AdvancePhysicsClock();
        ++state->step;
        // Stays set through hooks, triggers, waits and tweens, so code called from any of them can
        // ask IsInPhysicsStep.
        state->inStep = true;
        Hooks::RunStarts();
        Hooks::RunPhysicsStep();
        state->triggers.Raise();
        Waits::RunPhysicsStep();
        Tweens::RunPhysicsStep();
        SmoothMotion::EndStep();
        state->inStep = false;
    }
}

}  // namespace

void Loop::RunFrame(float realSeconds) {
    ++state->frame;
    Time::AdvanceFrame(realSeconds);
    state->input.Raise();
    engine::Input::Sample();
    RunArrivals();
    state->arrivals.Raise();
    state->sync.Raise();
    RunPhysics();
    Hooks::RunStarts();
    Hooks::RunFrame();
    Waits::RunFrame();
    Tweens::RunFrame();
    // Show and Restore form a pair around animation, late frame and picture; waits for the end of
    // the frame run after Restore.
    SmoothMotion::Show();
    state->animation.Raise();
    Hooks::RunStarts();
    Hooks::RunLateFrame();
    state->picture.Raise();
    SmoothMotion::Restore();
    Waits::RunEndOfFrame();
    Lifecycle::FreeDestroyed();
    state->ended.Raise();
}

void Loop::RunFrames(int count, float realSeconds) {
    for (int i = 0; i < count; ++i) RunFrame(realSeconds);
}
// Rounds, because the quotient of two floats may fall just short of a whole number: 1 second at
// 1/60 gives 60 frames, not 59.
void Loop::RunFor(float seconds, float frameSeconds) { RunFrames(RoundToInt(seconds / frameSeconds), frameSeconds); }

int Loop::FrameNumber() { return state->frame; }
int Loop::StepNumber() { return state->step; }
bool Loop::IsInPhysicsStep() { return state->inStep; }
bool Loop::IsHeadless() { return state->headless; }
void Loop::SetHeadless(bool value) { state->headless = value; }
Event<>& Loop::Input() { return state->input; }
Event<>& Loop::Arrivals() { return state->arrivals; }
Event<>& Loop::Sync() { return state->sync; }
Event<>& Loop::Triggers() { return state->triggers; }
Event<>& Loop::Animation() { return state->animation; }
Event<>& Loop::Picture() { return state->picture; }
Event<>& Loop::Ended() { return state->ended; }

void Loop::NotifyPause(bool paused) {
    state->paused = paused;
    if (!paused) tzset();  // the device may have travelled
    // Pause and cover each silence the sound, so each call looks at the other's flag too: ending a
    // pause under a cover keeps the sound suspended.
    Sound::SetSuspended(paused || state->covered);
    Hooks::Pause(paused);
}
void Loop::NotifyFocus(bool focused) {
    // Focus depends on two flags, so the hook runs only when the combined answer changes. A window
    // that loses focus while covered reports nothing, as the game had none already.
    const bool before = HasFocus();
    state->focused = focused;
    if (HasFocus() != before) Hooks::Focus(HasFocus());
}
void Loop::NotifyCover(bool covered) {
    const bool before = HasFocus();
    state->covered = covered;
    Sound::SetSuspended(covered || state->paused);
    if (HasFocus() != before) Hooks::Focus(HasFocus());
}
bool Loop::HasFocus() { return state->focused && !state->covered; }
void Loop::RequestQuit() { state->quit = true; }
bool Loop::QuitRequested() { return state->quit; }

// The quit hooks run first, while the objects still exist. The statics are reset last, because the
// steps before still use them, the list of scenes among them.
void Loop::Restart() {
    Hooks::Quit();
    for (Scene* const scene : Scenes::All())
        while (!scene->Roots().empty()) Lifecycle::Destroy(scene->Roots().back());
    Lifecycle::DestroyTemplates();
    Tweens::Clear();
    CoroutineState::DestroyAll();
    DropArrivals();
    Lifecycle::FreeDestroyed();
    Hooks::Clear();
    StaticValue::ResetAll();
}

}  // namespace engine
