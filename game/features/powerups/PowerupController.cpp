/*
 * Places a pooled pickup ahead of the player, shows its collect effect and gives it back when its
 * ride ends. Init and ReturnToPool enclose one ride: the first reads the distances that
 * PowerUpsManager knows, the second takes the pickup off the manager's list. Collect only plays
 * the effect and leaves the ride running.
 */
#include "game/features/powerups/PowerupController.h"

#include "engine/picture/Animator.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/GameObjectPool.h"
#include "game/presentation/effects/FxObject.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/PickupFeedback.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerupController, FIELD_AS(VisualGO, "PowerupVisual"),
       FIELD_AS(SpeedLessFromPlayer, "PowerupSpeedLessFromPlayer"), FIELD_AS(MaxAngle, "PowerupMaxAngle"),
       SpawnDistanceFromEachother, PowerUpCollectFX, collectFxPrefab)
METHODS(PowerupController, Boost, DestroyVisual)

float PowerupController::splinePos() const { return pathFollower->FollowerDistancePassed; }

// A shrink left from the last ride is completed first, because its end hides the visual and would
// do so after it was shown here.
void PowerupController::Init() {
    shrinking.Complete();
    VisualGO->SetActive(true);
    const PowerUpsManager& powers = *PowerUpsManager::Instance();
    // If SpawnDistanceFromPlayer were 100, with the player at 50 and the last pickup at 180, the
    // gap of 130 puts this one 30 beyond the furthest. With the last at 140 it goes to 150.
    const bool followsOthers = powers.LastPowerupDistance() - PlayerDistance() > SpawnDistanceFromPlayer;
    Ride(followsOthers ? powers.FurthestPowerupDistance() + SpawnDistanceFromEachother
                       : PlayerDistance() + SpawnDistanceFromPlayer,
         RaceDeterminism::PowerUpStream);
}

void PowerupController::ReturnToPool() {
    // The manager may already be gone.
    if (const Ref<PowerUpsManager> powers = PowerUpsManager::Registered())
        std::erase(powers->allPowerups, Ref<PowerupController>(this));
    StopRiding();
    GameObjectPool::ReturnOrDestroy(&Owner());
}

void PowerupController::Collect() {
    constexpr float EffectSeconds = 2;
    // The copy is made only if the pooled effect did not play and there is something to copy.
    if (PickupFeedback::PlayPooled(collectFxPrefab, PowerUpCollectFX, Owner(), true) || !PowerUpCollectFX) return;
    SceneObject& effect = Copy(*PowerUpCollectFX, PowerUpCollectFX->Position(), PowerUpCollectFX->Rotation());
    effect.SetActive(true);
    Destroy(&effect, EffectSeconds);
}

void PowerupController::Boost() {
    if (animator) animator->Play("Boost");
}

// Hidden, it gets its size back for its next ride.
void PowerupController::DestroyVisual() {
    constexpr float DestroyVisualScaleDuration = 0.15f;
    // Without this, a second call in mid-shrink would take the shrunken scale for the full size
    // and restore that.
    shrinking.Complete();
    const Ref<SceneObject> visual = VisualGO;
    const Vector3 size = visual->LocalScale();
    shrinking =
        Tween(size, Vector3::Zero(), DestroyVisualScaleDuration, [=](Vector3 scale) { visual->SetLocalScale(scale); })
            .Ease(Ease::InOutBounce)
            .OnComplete([=] {
                visual->SetActive(false);
                visual->SetLocalScale(size);
            })
            .Link(visual)
            .Start();
}

}  // namespace flumeway
