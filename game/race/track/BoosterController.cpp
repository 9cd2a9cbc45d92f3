#include "game/race/track/BoosterController.h"

#include "engine/picture/Animator.h"
#include "engine/picture/Renderer.h"
#include "game/foundation/GameObjectPool.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(BoosterController, FIELD_AS(VisualGO, "BoosterVisual"),
       FIELD_AS(SpeedLessFromPlayer, "BoosterSpeedLessFromPlayer"), FIELD_AS(MaxAngle, "BoosterMaxAngle"))

void BoosterController::OnCreate() {
    if (animator) renderer = animator->Owner().FindBelow<Renderer>(true);
}

void BoosterController::Init() { Ride(PlayerDistance() + SpawnDistanceFromPlayer, RaceDeterminism::BoosterStream); }

void BoosterController::Collect() {
    if (animator) animator->Play("Boost");
}

// They lie on the slide like paint, on its floor and high on its wall, where it rises or falls and where lanes join.
void BoosterController::BendWithSlide() {
    constexpr float Aside = 1, Ahead = 2.3f, Most = 0.8f;  // metres; the last: walls between lanes are higher
    if (!renderer || !renderer->WasSeen()) return;
    const SceneObject& arrows = animator->Owner();
    const Vector3 up = arrows.Up();
    struct Bend {
        float slope = 0, curve = 0;
    };
    const auto along = [&](Vector3 way, float metres) {
        float rise[2] = {};
        bool isMet[2] = {};
        for (const int end : {0, 1}) {
            const Vector3 there = VisualGO->Position() + way * (end == 0 ? -metres : metres);
            RaceHit hit;
            isMet[end] = RacePhysics::Raycast(there + up * Most, -up, hit, 2 * Most, layerMask);
            if (isMet[end]) rise[end] = Dot(hit.point - there, up);
        }
        for (const int end : {0, 1})  // beyond a rim or an end they go on as on the other side
            if (!isMet[end]) rise[end] = rise[1 - end];
        return Bend{(rise[1] - rise[0]) / 2, (rise[1] + rise[0]) / 2};
    };
    const Bend across = along(arrows.Right(), Aside), ahead = along(arrows.Forward(), Ahead);
    const float size = arrows.WorldScale().x;
    static const NameId bend("_Bend");
    renderer->Properties().SetVector(bend, {across.curve * size, across.slope * size * size, ahead.slope / Ahead,
                                            ahead.curve / (Ahead * Ahead) * size});
}

// The arrows reach far ahead of their middle: they would ride out into the air over the end of the last slide. On tubes
// with arrows of their own they would lie across those.
void BoosterController::OnFrame() {
    constexpr float Reach = 5;  // metres
    const Ref<LevelManager> level = LevelManager::Registered();
    if (!animator || !level || !level->LevelGenerator) return;
    const float left = pathFollower->SequenceTotalLength() - pathFollower->FollowerDistancePassed;
    const Ref<TubeSceneController> tube = pathFollower->CurrentSpline();
    animator->Owner().SetActive((!level->LevelGenerator->FinishTube() || left > Reach) &&
                                !(tube && tube->ShowsArrows()));
    BendWithSlide();
}

void BoosterController::ReturnToPool() {
    StopRiding();
    GameObjectPool::ReturnOrDestroy(&Owner());
}

}  // namespace flumeway
