#include "game/race/track/BoosterController.h"

#include "engine/picture/Animator.h"
#include "engine/picture/Renderer.h"
#include "game/foundation/GameObjectPool.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(BoosterController, FIELD_AS(VisualGO, "BoosterVisual"),
       FIELD_AS(SpeedLessFromPlayer, "BoosterSpeedLessFromPlayer"), FIELD_AS(MaxAngle, "BoosterMaxAngle"))

void BoosterController::Init() { Ride(PlayerDistance() + SpawnDistanceFromPlayer, RaceDeterminism::BoosterStream); }

void BoosterController::Collect() {
    if (animator) animator->Play("Boost");
}

// They lie on the slide like paint: high on its wall that bends much more than at its floor.
void BoosterController::BendAcross() {
    constexpr float HalfWidth = 4.74f, Depth = 3.4f, RimHeight = 1.4f;  // of the slide, half an ellipse
    const SceneObject &course = pathFollower->Owner(), &arrows = animator->Owner();
    const auto across = [&](Vector3 way) {
        return Vector2(Dot(way, course.Right()) / HalfWidth, Dot(way, course.Up()) / Depth);
    };
    const Vector2 middle = across(VisualGO->Position() - course.Position() - course.Up() * RimHeight),
                  aside = across(arrows.Right()), up = across(arrows.Up());
    const auto rise = [&](float metres) {  // from the arrows' plane to the slide
        const Vector2 from = middle + aside * metres;
        const float a = up.LengthSquared(), b = Dot(from, up), c = from.LengthSquared() - 1;
        return (-b - Sqrt(Max(b * b - a * c, 0.0f))) / a;
    };
    const float size = arrows.WorldScale().x, left = rise(-1) - rise(0), right = rise(1) - rise(0);
    static const NameId bendAcross("_BendAcross");
    if (const Ref<Renderer> renderer = arrows.FindBelow<Renderer>())
        renderer->Properties().SetVector(bendAcross,
                                         {(right + left) / 2 * size, (right - left) / 2 * size * size, 0, 0});
}

// The arrows reach far ahead of their middle: they would ride out into the air over the end of the last slide. On tubes
// that boost by themselves they would lie across the tube's own.
void BoosterController::OnFrame() {
    constexpr float Reach = 5;  // metres
    const Ref<LevelManager> level = LevelManager::Registered();
    if (!animator || !level || !level->LevelGenerator) return;
    const float left = pathFollower->SequenceTotalLength() - pathFollower->FollowerDistancePassed;
    const Ref<TubeSceneController> tube = pathFollower->CurrentSpline();
    animator->Owner().SetActive((!level->LevelGenerator->FinishTube() || left > Reach) && !(tube && tube->isBooster));
    BendAcross();
}

void BoosterController::ReturnToPool() {
    StopRiding();
    GameObjectPool::ReturnOrDestroy(&Owner());
}

}  // namespace flumeway
