/*
 * Lays a floor of trigger boxes under a finished track and shows a cloud where the player dies in
 * the air. Each generated level drops the old floor and starts a routine that waits for the lanes,
 * gathers points along the course and hands them to Lay. The cloud is a child of the floor, so
 * without a floor there is no cloud either. A revive or a new countdown takes the cloud away.
 */
#include "game/race/track/FallFloor.h"

#include "engine/async/Tween.h"
#include "engine/picture/Environment.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/space/Collider.h"
#include "engine/space/Float4.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/NearTubeSpawnManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(FallFloor, stepSize, bestGlide, margin, cloud)

void FallFloor::OnCreate() {
    EventBus::OnLevelGenerated.Add(this, &FallFloor::OnLevelGenerated);
    EventBus::OnDie.Add(this, &FallFloor::CatchPlayer);
    EventBus::OnRevive.Add(this, &FallFloor::RemoveCloud);
    EventBus::OnCountDownStart.Add(this, &FallFloor::RemoveCloud);
}

void FallFloor::CatchPlayer() {
    constexpr float SwellSeconds = 0.25f, AboveSea = 4;
    const Ref<CharController> rider = PlayerController::Rider();
    if (!floor || !cloud || !rider || rider->IsOnTube()) return;
    const Vector3 place = rider->GetCurrentPosition();
    if (place.y < Environment::Current().seaLevel + AboveSea) return;
    // A second death without a revive in between must not leave two clouds.
    RemoveCloud();
    shownCloud = &Copy(*cloud, floor.Get());
    shownCloud->SetPlace(place, rider->charRigidContainer->Rotation());
    // Unscaled time lets the cloud swell at its usual pace even while the game is slowed or
    // paused.
    Tween(0.4f, 1.0f, SwellSeconds, [shown = shownCloud](float size) { shown->SetLocalScale(Vector3::One() * size); })
        .Ease(Ease::OutBack)
        .Clock(TweenClock::Unscaled)
        .Link(shownCloud)
        .Start();
}

void FallFloor::RemoveCloud() {
    if (shownCloud) Destroy(shownCloud);
}

void FallFloor::OnLevelGenerated() {
    // An earlier routine may still be waiting and would lay a second floor if it ran on. While
    // this component is disabled the old floor goes too, but no new one follows.
    laying.Stop();
    if (floor) Destroy(floor);
    if (IsActiveAndEnabled()) laying = StartRoutine(LayWhenLanesStand());
}

Routine FallFloor::LayWhenLanesStand() {
    constexpr int PlacesOnTube = 6;
    constexpr float PoolWithin = 60;  // metres beyond the end
    const Ref<SceneManager> track = GetComponent<SceneManager>();
    constexpr int FullFrames = 2;  // a network of slides is completed in one, and dressed in the next
    while (track->IsBuildingLanes()) co_await NextFrame();
    for (int i = 0; i < FullFrames && track->IsNetwork(); ++i) co_await NextFrame();
    // Nothing waits after this point, so the tubes stay as they are while their points are read.
    if (!track->IsTrackComplete() || !track->FinishTube()) co_return;
    std::vector<Vector3> course;
    // Seven points for each tube, at 0, 1/6 and so on up to 1, both ends included. A tube without
    // a spline adds none.
    for (const Ref<TubeSceneController>& tube : Scenes::FindComponents<TubeSceneController>())
        for (int i = 0; tube->splineComputer && i <= PlacesOnTube; ++i)
            course.push_back(tube->splineComputer->Curve().Evaluate(double(i) / PlacesOnTube).position);
    if (const Ref<NearTubeSpawnManager> helps = NearTubeSpawnManager::Registered())
        for (const Ref<SceneObject>& padOrRing : helps->SpawnedObjects())
            if (padOrRing) course.push_back(padOrRing->Position());
    const Pose end = track->FinishTube()->LastPoint();
    // Points 30 and 60 metres straight on from the finish. They also keep the course from being
    // empty, which Lay needs for its first point.
    for (const float way : {PoolWithin / 2, PoolWithin})
        course.push_back(end.position + end.rotation * Vector3::Forward() * way);
    floor = &SceneObject::Create("Fall floor", &track->FinishTube()->Owner());
    Lay(course, *floor, end.position.y);
}

// The floor rises away from the course, until it lies above every glide that can come so far. Below `lowest` the sea is
// near enough.
void FallFloor::Lay(const std::vector<Vector3>& course, SceneObject& parent, float lowest) const {
    constexpr float Thickness = 250;  // metres: nobody slips below the next step
    Vector3 from = course.front(), to = from;
    for (const Vector3 place : course) from = Min(from, place), to = Max(to, place);
    // Beyond this distance from the course the rising floor has passed the sinking glides, so no
    // step is needed. A course 100 metres high gives (50 + 24) * 1.7 + 100 = 225.8 metres on each
    // side.
    const float width = ((to.y - from.y) / 2 + margin) * bestGlide + 2 * stepSize;
    const int columns = CeilToInt((to.x - from.x + 2 * width) / stepSize),
              rows = CeilToInt((to.z - from.z + 2 * width) / stepSize);
    // Unused places in the last four repeat the first point, which changes no minimum or maximum.
    // Nine points take three fours, the last with three such copies.
    std::vector<Vector3x4> fours((course.size() + 3) / 4, Vector3x4::All(course.front()));
    for (size_t i = 0; i < course.size(); ++i) {
        Vector3x4& four = fours[i / 4];
        four.x[i % 4] = course[i].x, four.y[i % 4] = course[i].y, four.z[i % 4] = course[i].z;
    }
    // Measures from the nearest edge of the step, not its centre, and is zero within it: 60 metres
    // away with steps of 50 counts as 35.
    const auto squareBeyondStep = [half = stepSize / 2](Float4 way) {
        const Float4 beyond = Max(Max(way, -way) - half, Splat(0));
        return beyond * beyond;
    };
    const float slope = 1 / bestGlide;
    std::vector<Float4> toRow(fours.size());
    for (int cell = 0; cell < columns * rows; ++cell) {
        const float x = from.x - width + (float(cell % columns) + 0.5f) * stepSize,
                    z = from.z - width + (float(cell / columns) + 0.5f) * stepSize;
        // The z part is the same for a whole row, so it is worked out at the first column only.
        // This relies on cells running row by row.
        if (cell % columns == 0)
            for (size_t i = 0; i < fours.size(); ++i) toRow[i] = squareBeyondStep(fours[i].z - z);
        Float4 tops = Splat(Infinity), glides = Splat(-Infinity);
        for (size_t i = 0; i < fours.size(); ++i) {
            const Float4 sinking = Sqrt(squareBeyondStep(fours[i].x - x) + toRow[i]) * slope;
            tops = Min(tops, fours[i].y + sinking);
            glides = Max(glides, fours[i].y - sinking);
        }
        const float top = Min(Min(tops[0], tops[1]), Min(tops[2], tops[3])) - margin,
                    highestGlide = Max(Max(glides[0], glides[1]), Max(glides[2], glides[3])) + margin;
        // With one point at height 100 and a step 85 metres off, top is 126 and highestGlide 74.
        // The allowance of about 88 metres keeps that step; at 170 metres off, 176 against 24
        // drops it.
        if (top > highestGlide + 3 * stepSize / bestGlide || top < lowest) continue;
        // Stays inactive until tag, place and size are set, so no half-made trigger can touch a
        // rider.
        SceneObject& step = SceneObject::CreateInactive("Step", &parent);
        step.SetTag("gameOverObject");
        step.SetPlace({x, top - Thickness / 2, z}, Quaternion::Identity());
        BoxCollider& box = step.AddComponent<BoxCollider>();
        box.SetTrigger(true);
        box.SetSize({stepSize, Thickness, stepSize});
        step.SetActive(true);
    }
}

}  // namespace flumeway
