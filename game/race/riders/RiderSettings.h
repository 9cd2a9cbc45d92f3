// What others set of a rider: its template the objects that it is made of and the numbers of its riding, the power
// tiers a few switches during a race.
#pragma once

#include "engine/core/Object.h"
#include "engine/space/Collider.h"

namespace flumeway {

class CharRigidController;
class CharVisualController;
class DistanceFromCamera;
class InertiaRotation;
class PathFollower;

struct RiderSettings {
    using Transform = engine::Ref<engine::SceneObject>;

    // What its template sets.
    engine::Ref<PathFollower> pathFollower;
    engine::Ref<CharRigidController> charRigidController;  // its body in the air
    engine::Ref<CharVisualController> charVisualController;
    engine::Ref<InertiaRotation> inertiaRotationRotation;
    engine::Ref<DistanceFromCamera> distanceFromCamera;
    Transform charControlGo;        // on the spline, rolled by the steering
    Transform charRigidContainer;   // the visible pose on the slide; in the air it carries the body
    Transform CharVisualContainer;  // inside it
    engine::Ref<engine::Collider> tubeOuterCollisionCollider;  // on only in the air
    Transform boosterTrails, charTrails, groundHitFx;

    engine::LayerMask layerMask = engine::LayerMask::All();  // of slides, for the rider's rays
    float controlDelay = 0;                                  // per second: how fast the roll follows the steering
    float splineDirectionSmoothRate = 18;                    // per second: smooths the player's heading
    float maxControlRotation = 60;                           // degrees: where the water is slowest
    float followSpeed = 0;                                   // metres per second, always added
    float minWaterSpeed = -2, maxWaterSpeed = 7;  // metres per second: water carries best at the bottom of the slide
    float defaultJumpHeight = 0;                  // metres per second: upward, of a jump off the slide
    float poolFallDeathMargin = 10;               // metres below the pool's water: a fall is over
    float flyForwardModifier = 1;                 // factor of the way forward in the air
    float maxGliderRotation = 45;                 // degrees
    float maxGliderFallSpeed = 5;                 // metres per second

    // The same, to read.
    Transform DotsControlTransform() const { return charControlGo; }
    Transform CharacterTransform() const { return charRigidContainer; }
    Transform DotsVisualTransform() const { return charRigidContainer; }
    engine::Ref<engine::Collider> TubeOuterCollider() const { return tubeOuterCollisionCollider; }
    engine::LayerMask SlideLayerMask() const { return layerMask; }

    // What power tiers set while they run.
    bool PowerTierBotsIgnoreSpeed = false;  // who copies its speed leaves their bonus out
    bool PowerTierWinsBumps = false;
    float PowerTierLaunchMultiplier = 1;
};

}  // namespace flumeway
