/*
 * Chooses the roll angle at which to ride, by giving a cost to each of a fixed set of lines across
 * the slide. ChooseRoll() starts from a small cost for the walls and for moving, then Weigh() adds
 * obstacles and rivals and subtracts for boosters and for rivals worth pushing; the cheapest line
 * wins. `costs` is refilled on each call, while `obstacles` is kept between calls and searched
 * anew every few seconds.
 */
#include "game/debug/player/SlideSense.h"

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/RiderTouches.h"
#include "game/race/track/BoosterController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>
#include <optional>

namespace flumeway {

using namespace engine;

namespace {

// How far a point is beside a thing, across the slide and upwards.
float GapTo(const Collider& thing, Vector3 point) {
    const auto* const box = dynamic_cast<const BoxCollider*>(&thing);
    // Other shapes count as a ball with half their height as radius, so the gap is negative
    // inside.
    if (!box) {
        const Bounds bounds = thing.WorldBounds();
        return Distance(bounds.center, point) - bounds.extents.y;
    }
    // Measured in the box's own axes, so a turned box is exact. Inside, the gap is 0. The scale
    // comes last: 0.5 outside at a scale of 2 is 1 m.
    const Vector3 at = box->Owner().ToLocal(point) - box->Center(), half = box->Size() * 0.5f;
    const Vector3 outside = Max(Vector3{Abs(at.x), Abs(at.y), Abs(at.z)} - half, Vector3{});
    return (outside * box->Owner().WorldScale()).Length();
}

// The slide's middle line beside a place, if that lies on the rider's tube or the next.
std::optional<SplineSample> CourseAt(const CharController& rider, Vector3 place) {
    constexpr float OnTheSlide = 7;  // metres from the middle line
    std::array<Ref<TubeSceneController>, 2> tubes{rider.pathFollower->CurrentSpline()};
    // Without a next tube the second entry stays null and is skipped below.
    rider.pathFollower->TryGetSuccessorTube(tubes[0], 1, tubes[1]);
    std::optional<SplineSample> nearest;
    for (const Ref<TubeSceneController>& tube : tubes) {
        if (!tube) continue;
        const SplineCurve& curve = tube->splineComputer->Curve();
        SplineSample sample = curve.Evaluate(curve.Project(place));
        // The curve may run against the ride; turned round, `forward` follows the course and the
        // lines keep their left and right.
        if (tube->IsBackward()) sample.forward = -sample.forward;
        if (Distance(sample.position, place) < (nearest ? Distance(nearest->position, place) : OnTheSlide))
            nearest = sample;
    }
    return nearest;
}

bool WillBeAlongside(const CharController& rider, const CharController& rival) {
    constexpr float Soon = 0.4f, Alongside = 1.8f;  // seconds, metres
    // Their distance in 0.4 s, at the present speeds. A rival 6 m behind who gains 12 m/s will be
    // 1.2 m behind, which counts as alongside.
    const Vector3 way =
        rival.GetCurrentPosition() - rider.GetCurrentPosition() + (rival.velocity() - rider.velocity()) * Soon;
    return Abs(Dot(way, rider.charControlGo->Forward())) < Alongside;
}

}  // namespace

void SlideSense::FindObstacles() {
    constexpr double SearchEvery = 5;  // seconds; lanes may still grow during a race
    // A search goes through the colliders of the scenes, too much for each choice. What vanishes
    // or is switched off in between is passed over when the costs are added.
    if (Time::Now() < nextSearch) return;
    nextSearch = Time::Now() + SearchEvery;
    obstacles = Scenes::FindComponents<Collider>(true);
    std::erase_if(obstacles,
                  [](const Ref<Collider>& collider) { return !RiderTouches::IsInTheWay(collider->Owner().Tag()); });
}

// The lines that lead into a thing cost more, the more so the nearer it is.
void SlideSense::Weigh(const CharController& rider, const Collider& thing, float range, float cost) {
    constexpr float RiderMiddle = 0.8f, Touching = 1, Clear = 1.7f, Behind = -5;  // metres
    if (!thing.IsActiveAndEnabled()) return;
    const Vector3 place = thing.WorldBounds().center, way = place - rider.GetCurrentPosition();
    // Things up to 5 m behind still count, as the rider may be beside a long one whose centre has
    // passed.
    if (way.Length() > range || Dot(way, rider.charControlGo->Forward()) < Behind) return;
    const std::optional<SplineSample> course = CourseAt(rider, place);
    if (!course) return;
    const Quaternion frame = Quaternion::LookRotation(course->forward);
    for (int line = 0; line < Lines; ++line) {
        const Vector3 down = frame * Quaternion::Euler(0, 0, RollOf(line)) * -Vector3::Up();
        RaceHit floor;
        // Looks from the middle line for the slide's surface at this line's roll. Where there is
        // none within 10 m, the line's cost stays as it is.
        if (!RacePhysics::Raycast(course->position, down, floor, 10, rider.layerMask, TriggerRule::Ignore)) continue;
        const float gap = GapTo(thing, floor.point + floor.normal * RiderMiddle);
        // A cost begins at a gap of 1.7 m and is full at 1 m, to keep clear: 1.35 m gives half. A
        // gain begins at 1 m and is full at 0, since a booster has to be hit.
        const float meets = cost > 0 ? InverseLerp(Clear, Touching, gap) : InverseLerp(Touching, 0.0f, gap);
        // The last factor falls from 1.3 close by to 0.3 at the range: an obstacle 24 m ahead, of
        // 48, adds 10 * 0.8 = 8 to a line that meets it.
        costs[size_t(line)] += cost * meets * (1.3f - way.Length() / range);
    }
}

float SlideSense::ChooseRoll(const CharController& rider) {
    constexpr float ObstacleRange = 48, RivalRange = 14, BoosterRange = 40;  // metres
    constexpr float ObstacleCost = 10, RivalCost = 2, PreyCost = -3, BoosterCost = -5, WallCost = 0.5f, MoveCost = 0.3f;
    FindObstacles();
    // The wall weighs more than the move, 0.5 to 0.3, so on an empty slide the rider goes back
    // towards the middle instead of staying where it is.
    for (int line = 0; line < Lines; ++line)
        costs[size_t(line)] =
            (WallCost * Abs(RollOf(line)) + MoveCost * Abs(RollOf(line) - rider.GetCurrentRotation())) / Widest;
    for (const Ref<Collider>& obstacle : obstacles)
        if (obstacle) Weigh(rider, *obstacle, ObstacleRange, ObstacleCost);
    // A rival about to be alongside lowers the cost of its line and draws the rider to it; any
    // other raises it and is avoided.
    for (const Ref<CharController>& rival : RaceManager::Instance()->RacingCharacters())
        if (rival && !rival->IsPlayer() && rival->IsOnTube())
            Weigh(rider, *rival->charRigidContainer->GetComponent<Collider>(), RivalRange,
                  WillBeAlongside(rider, *rival) ? PreyCost : RivalCost);
    for (const Ref<PathFollower>& follower : SceneManager::Instance()->PathFollowers())
        if (const Ref<BoosterController> booster = follower ? follower->FindAbove<BoosterController>() : nullptr)
            Weigh(rider, *booster->VisualGO->GetComponent<Collider>(), BoosterRange, BoosterCost);
    // Of equal costs the first line wins.
    return RollOf(int(std::ranges::min_element(costs) - costs.begin()));
}

}  // namespace flumeway
