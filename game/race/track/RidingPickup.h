// What pickups that ride on the slide have in common: they follow the track on a path follower of their own, at a roll
// that was drawn at the start, and their visual sits on the wall and leans with it.
#pragma once

#include "engine/scene/Component.h"
#include "game/race/track/CollectableTypes.h"

namespace engine {
class Animator;
}

namespace flumeway {

class PathFollower;

class RidingPickup : public engine::Component, public ICollectable {
    COMPONENT_TYPE(RidingPickup, engine::Component)

public:
    engine::Ref<PathFollower> pathFollower;
    engine::Ref<engine::SceneObject> SplineFollowerGO;  // that the follower moves
    engine::Ref<engine::SceneObject> ControlGO;         // goes with it and keeps its own roll
    engine::Ref<engine::SceneObject> VisualGO;          // on the slide's surface
    engine::Ref<engine::Animator> animator;
    float SpawnDistanceFromPlayer = 60;  // along the track
    float SpeedLessFromPlayer = 6;
    float MaxAngle = 30;          // degrees around the slide, to either side
    engine::LayerMask layerMask;  // of slides

    void Collect() override {}

protected:
    void Ride(float startDistance, int randomStream);
    void StopRiding();
    virtual void RideEnded() {}
    float PlayerDistance() const;  // along the track

private:
    void SitOnSlide();
};

}  // namespace flumeway
