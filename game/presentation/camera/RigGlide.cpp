#include "game/presentation/camera/RigGlide.h"

#include "engine/core/Time.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float LongestStep = 2;  // metres; more was a jump to another place
}

// It takes on the speed of what it follows apart from closing in on it, and so never swings beyond it.
Vector3 RigGlide::Next(Vector3 at, Vector3 place, float share) {
    constexpr float LeastPace = 0.25f;  // of the difference in speed, a step
    aside = {};
    if (const std::optional<Vector3> way = WayTo(place)) {
        if (way->Length() < LongestStep) step = Lerp(step, *way, Max(share, LeastPace));
        at += step;
    }
    return Lerp(at, place, share);
}

Vector3 RigGlide::Stay(Vector3 place) {
    constexpr float Leap = 1, LongestLeap = 10;  // metres aside in a step; further off it was put there by others
    constexpr float Settles = 5, Least = 0.01f;  // of what is left of a leap, a second; metres
    if (const std::optional<Vector3> way = WayTo(place)) {
        aside = aside.Length() < Least ? Vector3() : aside * (1 - Settles * Time::FixedStep());
        const Vector3 across = ProjectOnPlane(*way, step);
        const float leap = Vector2(across.x, across.z).Length();
        if (step != Vector3() && leap > Leap && leap < LongestLeap) aside += step - *way;  // it goes on as before
        else if (way->Length() < LongestStep) step = *way;
    }
    return place + aside;
}

// How far the place has moved since the last step; none within a step, or when others have moved the rig meanwhile.
std::optional<Vector3> RigGlide::WayTo(Vector3 place) {
    const double since = Time::PhysicsNow() - std::exchange(movedAt, Time::PhysicsNow());
    const Vector3 way = place - std::exchange(aim, place);
    if (since > 1.5 * double(Time::FixedStep())) step = aside = {};
    else if (since > 0) return way;
    return std::nullopt;
}

}  // namespace flumeway
