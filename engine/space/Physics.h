// Casts against the colliders of all loaded scenes, and notices of who enters and leaves triggers. Nothing is
// simulated: bodies move by their own code.
//
// Casts see objects that moved as they stood at the first cast of the frame or step, unless Refresh is called;
// colliders that came, went or changed count at once.
#pragma once

#include "engine/space/Collider.h"
#include "engine/space/CollisionWorld.h"

namespace engine {

struct RaycastHit {
    Ref<Collider> collider;
    Vector3 point, normal;  // see CastHit
    float distance = 0;
};

enum class TriggerRule { UseGlobal, Ignore, Collide };

class Physics {
public:
    // False, and an empty hit, when nothing is met. Directions need no length; distances end at 10,000.
    static bool Raycast(Vector3 origin, Vector3 direction, RaycastHit& hit, float maxDistance = Infinity,
                        LayerMask layers = LayerMask::All(), TriggerRule triggers = TriggerRule::UseGlobal);
    // What the sphere touches where it starts is hit at distance 0.
    static bool SphereCast(Vector3 origin, float radius, Vector3 direction, RaycastHit& hit,
                           float maxDistance = Infinity, LayerMask layers = LayerMask::All(),
                           TriggerRule triggers = TriggerRule::UseGlobal);
    static void Refresh();

    static bool QueriesHitTriggers();  // what UseGlobal means; true at first
    static void SetQueriesHitTriggers(bool value);
    static Vector3 Gravity();

    // Whether triggers are watched. In each step, after the hooks, OnTriggerEnter and OnTriggerExit come to the
    // components beside both colliders and beside the bodies they belong to, where their layers touch, one of
    // the two is a trigger, and one belongs to a RigidBody. A race that has a world of its own turns this off.
    static void SetWatchesTriggers(bool value);
};

// Inside this room: the colliders that are enabled, on active objects.
class ColliderList {
public:
    static void Add(Collider& collider);
    static void Remove(Collider& collider);
};

}  // namespace engine
