// One frame, in one fixed order:
//
//   Input         platform events; input sampled once; pause and focus notifications
//   Arrivals      finished loads and worker results; the main thread's queue
//   Sync          early frame work
//   physics       per step: OnStart of the new; OnPhysicsStep; trigger notifications; waits for the
//                 step, oldest first; tweens on the physics clock
//   frame         OnStart of the new; OnFrame
//   waits         routines and tasks whose wait is over, oldest wait first; then tweens
//   Animation     animators, particles, trails
//   late frame    OnStart of the new, so that no picture shows them unprepared; OnLateFrame
//   Picture       layout; "about to render"; drawing; "rendered"
//   end of frame  waits for it; the destroyed are freed; Ended
//
// At equal execution order the order of creation decides; what is created during a pass joins the
// next one. Whatever leaves a hook as an exception is logged and ends only that hook.
#pragma once

#include "engine/core/Event.h"

namespace engine {

class Loop {
public:
    static void RunFrame(float realSeconds);  // one frame, after the given real time
    static void RunFrames(int count, float realSeconds = 1.0f / 60);
    static void RunFor(float seconds, float frameSeconds = 1.0f / 60);
    static int FrameNumber();
    static int StepNumber();
    static bool IsInPhysicsStep();
    // No picture will ever be made: what serves it alone (bones in view, batches of the interface) is left out.
    static bool IsHeadless();
    static void SetHeadless(bool value);

    // Places for the engine's rooms and the race world's level sync; handlers in order of adding.
    static Event<>& Input();
    static Event<>& Arrivals();
    static Event<>& Sync();
    static Event<>& Triggers();  // in each step, after the hooks
    static Event<>& Animation();
    static Event<>& Picture();
    static Event<>& Ended();

    static void NotifyPause(bool paused);
    static void NotifyFocus(bool focused);
    // Something lies over the game, such as an advertisement with a sound of its own: the game has no focus then,
    // whatever its window has, and is silent.
    static void NotifyCover(bool covered);
    static bool HasFocus();
    static void RequestQuit();  // the main loop ends after this frame
    static bool QuitRequested();

    // Ends every scene, routine, task and tween and resets all statics, as if the program had just
    // started. What `main` or a test sets up afterwards starts clean.
    static void Restart();
};

}  // namespace engine
