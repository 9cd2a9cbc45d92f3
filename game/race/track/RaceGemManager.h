// The gem that comes once in a race and rides down the slide ahead of the player.
#pragma once

#include "engine/async/Tween.h"
#include "game/foundation/SingletonMB.h"
#include "game/race/track/RidingPickup.h"

namespace flumeway {

class FxObject;

class RaceGemController : public RidingPickup {
    COMPONENT_TYPE(RaceGemController, RidingPickup)

public:
    float SpawnDistanceFromEachother = 20;  // beyond the power-up that is furthest ahead
    engine::Ref<engine::SceneObject> visualObject;
    engine::Ref<engine::SceneObject> collectFX;  // below it; may be none
    engine::Ref<FxObject> collectFxTemplate;     // or one of the shared effects

    void Init();  // once it came from its pool and stands in the manager's list
    void Collect() override;
    void Vanish();
    void ReturnToPool();

protected:
    void OnStart() override { RememberVisual(); }
    void RideEnded() override { Leave(); }

private:
    void RememberVisual();
    void ResetVisual();
    void Leave();

    engine::Vector3 _visualBaseScale;
    bool _visualBaseScaleCached = false;
    engine::TweenHandle _collectMotion;
};

class RaceGemManager : public SingletonMB<RaceGemManager> {
    COMPONENT_TYPE(RaceGemManager, SingletonMB<RaceGemManager>)

public:
    engine::Ref<engine::SceneObject> raceGemTemplate;
    engine::Vector2 spawnTimeMinMax{10, 30};  // seconds until it comes
    std::vector<engine::Ref<RaceGemController>> CurrentGems;

    void RemoveOtherGems();     // once the race's gem is taken: one would ride through them
    void DestroyCurrentGems();  // the next race has one again

protected:
    void OnStart() override;
};

}  // namespace flumeway
