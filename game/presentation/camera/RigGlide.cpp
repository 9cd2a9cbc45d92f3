#include "game/presentation/camera/RigGlide.h"

#include "engine/core/Time.h"

namespace flumeway {

using namespace engine;

// It takes on the speed of what it follows apart from closing in on it, and so never swings beyond it.
Vector3 RigGlide::Next(Vector3 at, Vector3 place, float share) {
    constexpr float LongestStep = 2;    // metres; more was a jump to another place
    constexpr float LeastPace = 0.25f;  // of the difference in speed, a step
    const double since = Time::PhysicsNow() - std::exchange(movedAt, Time::PhysicsNow());
    const Vector3 aimStep = place - std::exchange(aim, place);
    if (since > 1.5 * double(Time::FixedStep())) {
        step = {};
    } else if (since > 0) {  // once a step
        if (aimStep.Length() < LongestStep) step = Lerp(step, aimStep, Max(share, LeastPace));
        at += step;
    }
    return Lerp(at, place, share);
}

}  // namespace flumeway
