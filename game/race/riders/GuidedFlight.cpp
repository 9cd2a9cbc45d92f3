/*
 * Plans an arc from the container's place to the wanted end, then lets a tween on the physics
 * clock move the container along it. Start computes duration and height, Vary alters them for
 * bots, and Arc::At gives the place for each moment.
 */
#include "game/race/riders/GuidedFlight.h"

#include "engine/scene/SceneObject.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float NearSqrDistance = 0.01f;  // on the ground: there is no way to fly, only a height

Vector3 Flat(Vector3 v) { return {v.x, 0, v.z}; }

}  // namespace

void GuidedFlight::Start(SceneObject& container, Plan plan, std::function<void()> arrived) {
    // An earlier flight would otherwise go on moving the same container.
    Cancel();
    Arc arc{container.Position(), plan.end};
    const Vector3 way = Flat(arc.end - arc.start);
    if (way.LengthSquared() > NearSqrDistance) container.SetRotation(Quaternion::LookRotation(way));

    const float drop = Max(0.0f, arc.start.y - arc.end.y);
    // A level way of 50 with a drop of 35 takes 2 + 1 = 3 seconds, and its peak is 0.2 * 35 + 2.5
    // = 9.5 before scaling.
    float duration = plan.duration > 0 ? plan.duration : Clamp(way.Length() / 25 + drop / 35, 1.2f, 3.5f);
    arc.peak = Max(3.0f, 0.2f * drop + 2.5f) * plan.arcScale;
    if (plan.botStream) Vary(arc, duration, plan);

    const Ref<SceneObject> carried = &container;
    tween = Tween(0.0f, 1.0f, duration, [carried, arc](float t) { carried->SetPosition(arc.At(t)); })
                .Ease(plan.ease)
                .Clock(TweenClock::Physics)
                .Link(container)
                .OnComplete(std::move(arrived))
                .Start();
}

// Streams before the first racer's all give 0.
int GuidedFlight::RacerNumber(int stream) { return Max(0, stream - RaceDeterminism::FirstRacerStream); }

// The order of the draws is part of a race's story.
void GuidedFlight::Vary(Arc& arc, float& duration, const Plan& plan) {
    const auto draw = [&](float from, float to) { return RaceDeterminism::Range(*plan.botStream, from, to); };
    const int number = RacerNumber(*plan.botStream);
    duration = Clamp(duration + float(number % 11) * 0.04f + draw(-0.15f, 0.25f), 1.1f, 4.0f);
    arc.peak += draw(-0.8f, 1.6f);
    const Vector3 way = Flat(arc.end - arc.start);
    // A nearly vertical way has no direction to curve across, and the division by its length below
    // needs one.
    if (way.LengthSquared() <= NearSqrDistance) return;
    arc.isCurved = true;
    arc.middle = Lerp(arc.start, arc.end, draw(0.35f, 0.55f));
    const Vector3 across = Vector3{way.z, 0, -way.x} / way.Length();
    arc.middle += across * draw(-10, 10);
    arc.middle.y += arc.peak * draw(0.35f, 0.85f);
}

// The rise is 0 at both ends and equals `peak` at t = 0.5. On a curved way `middle` pulls the path
// without lying on it, and as it is already lifted, only 0.35 of the rise is added.
Vector3 GuidedFlight::Arc::At(float t) const {
    const float rise = (1 - t) * 4 * t * peak;
    if (!isCurved) return Lerp(start, end, t) + Vector3{0, rise, 0};
    constexpr float RiseOfCurve = 0.35f;
    return start * ((1 - t) * (1 - t)) + middle * (2 * (1 - t) * t) + end * (t * t) + Vector3{0, rise * RiseOfCurve, 0};
}

}  // namespace flumeway
