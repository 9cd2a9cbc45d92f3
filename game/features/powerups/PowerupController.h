// The present that rides the slide ahead of the player. It doesn't leave when it is taken: the manager then clears all.
#pragma once

#include "engine/async/Tween.h"
#include "game/race/track/RidingPickup.h"

namespace flumeway {

class FxObject;

class PowerupController : public RidingPickup {
    COMPONENT_TYPE(PowerupController, RidingPickup)

public:
    float SpawnDistanceFromEachother = 30;              // beyond the furthest one, where some are on their way
    engine::Ref<engine::SceneObject> PowerUpCollectFX;  // where the effect plays; may be none
    engine::Ref<FxObject> collectFxPrefab;

    float splinePos() const;  // along the track
    void Init();              // places and starts one that came from the pool
    void ReturnToPool();
    void Collect() override;

    // For events of its animation.
    void Boost();
    void DestroyVisual();

protected:
    void RideEnded() override { ReturnToPool(); }

private:
    engine::TweenHandle shrinking;
};

}  // namespace flumeway
