/*
 * Moves a flock's birds with tweens. The flap component runs three endless motions for each child
 * of its root and keeps their handles to cancel them. The scatter component stops only the bob,
 * since that writes the same local position as the flight outward, then sends each bird off and
 * deactivates the flock when the time is up.
 */
#include "game/race/skyroutes/SkyFlock.h"

#include "engine/core/Random.h"

namespace flumeway {

using namespace engine;

FIELDS(SkyFlockFlap, _bobHeight, _rollDegrees, _flapSeconds, _maxDelaySeconds)
FIELDS(SkyFlockScatter, _flock, _flap, _scatterSeconds, _scatterMeters, _liftFraction, _shrinkShare)

void SkyFlockFlap::OnEnable() {
    constexpr int LOOP_FOREVER = -1;
    constexpr float MIN_FLAP_SCALE = 0.7f;
    for (const Ref<SceneObject> bird : Owner().Children()) {
        // One delay for all three motions of a bird keeps them in step with each other, while the
        // birds differ.
        const float delay = Random::Value() * _maxDelaySeconds;
        const auto swing = [&](Tween tween) {
            return tween.Ease(Ease::InOutSine).Delay(delay).Loops(LOOP_FOREVER, LoopType::Yoyo).Link(bird).Start();
        };
        const Vector3 place = bird->LocalPosition(), angles = bird->LocalEuler(), size = bird->LocalScale();
        // The bob and the roll swing to both sides of the resting pose, so a height of 0.12 makes
        // a path of 0.24. The fold goes one way, from full width to 0.7 of it.
        const Vector3 rise{0, _bobHeight, 0}, lean{0, 0, _rollDegrees}, folded{size.x * MIN_FLAP_SCALE, size.y, size.z};
        _handles.push_back(
            {swing(Tween(place - rise, place + rise, _flapSeconds, [=](Vector3 at) { bird->SetLocalPosition(at); })),
             swing(Tween(angles - lean, angles + lean, 2 * _flapSeconds, [=](Vector3 to) { bird->SetLocalEuler(to); })),
             swing(Tween(size, folded, _flapSeconds, [=](Vector3 scale) { bird->SetLocalScale(scale); }))});
    }
}

void SkyFlockFlap::OnDisable() {
    for (const BirdMotions& motions : std::exchange(_handles, {}))
        for (const TweenHandle& motion : {motions.bob, motions.roll, motions.flap}) motion.Cancel();
}

void SkyFlockFlap::StopBob() {
    for (const BirdMotions& motions : _handles) motions.bob.Cancel();
}

void SkyFlockScatter::OnEnable() {
    constexpr float NEAR_ZERO = 0.0001f;
    if (!_flock) return;
    if (_flap) _flap->StopBob();
    // Turns world metres into the flock's local units: at a scale of 2, 6 metres are 3 units. The
    // x scale stands for all axes, and the lower bound prevents a division by zero.
    const float distance = _scatterMeters / Max(_flock->WorldScale().x, NEAR_ZERO);
    for (SceneObject* const bird : _flock->Children()) Scatter(*bird, distance);
    After(_scatterSeconds, *this, [flock = _flock] {
        if (flock) flock->SetActive(false);
    });
}

void SkyFlockScatter::Scatter(SceneObject& object, float distance) const {
    constexpr float NEAR_ZERO = 0.0001f;
    const Ref<SceneObject> bird = &object;
    const Vector3 from = bird->LocalPosition(), flat{from.x, 0, from.z};
    // A bird almost above or below the flock's centre has no sideways direction of its own and
    // gets a random one.
    const Vector3 outward = flat.LengthSquared() > NEAR_ZERO ? flat.Normalized() : Random::InsideUnitSphere();
    // With a lift of 0.6 the mix is 0.4 outward and 0.6 up; normalized, that is about 0.55 and
    // 0.83, so the lift changes the direction but not the distance.
    const Vector3 way = (outward * (1 - _liftFraction) + Vector3::Up() * _liftFraction).Normalized() * distance;
    const auto move = [=](Vector3 at) { bird->SetLocalPosition(at); };
    Tween(from, from + way, _scatterSeconds, move).Ease(Ease::OutQuad).Link(bird).Start();
    if (bird->ChildCount() == 0) return;
    // The child shrinks and not the bird, whose own scale the flap still writes. With 0.9 seconds
    // and a share of 0.35 it begins after 0.585 seconds and ends together with the flight.
    const Ref<SceneObject> visual = bird->Child(0);
    const auto shrink = [=](Vector3 scale) { visual->SetLocalScale(scale); };
    Tween(visual->LocalScale(), Vector3(), _scatterSeconds * _shrinkShare, shrink)
        .Ease(Ease::InQuad)
        .Delay(_scatterSeconds * (1 - _shrinkShare))
        .Link(visual)
        .Start();
}

}  // namespace flumeway
