// The one way for game code to cast rays and spheres and to ask for overlaps. While a race world runs it answers, and
// only slides, racers' boxes and discovered triggers and obstacles can be met; else the engine does.
#pragma once

#include "engine/space/Physics.h"
#include "game/race/simulation/RaceQueries.h"

#include <optional>

namespace flumeway {

class CharController;

struct RaceHit {
    engine::Ref<engine::Collider> collider;  // none for a miss
    engine::Vector3 point, normal;
    float distance = 0;
    std::optional<engine::Vector3> bodyBoundsCenter;  // in the race world

    engine::Vector3 boundsCenter() const;
};

class RacePhysics {
public:
    static constexpr float MaxCastDistance = 10000;

    static bool Raycast(engine::Vector3 origin, engine::Vector3 direction, RaceHit& hit, float maxDistance,
                        engine::LayerMask layerMask, engine::TriggerRule triggers = engine::TriggerRule::UseGlobal);
    static bool SphereCast(engine::Vector3 origin, float radius, engine::Vector3 direction, RaceHit& hit,
                           float maxDistance, engine::LayerMask layerMask,
                           engine::TriggerRule triggers = engine::TriggerRule::UseGlobal);

    // The rest asks the race world alone: nothing is met while it does not run.
    static RaceQuery Query(RaceQueryShape shape, engine::Vector3 origin, float radius, engine::Vector3 direction,
                           float maxDistance, engine::LayerMask layerMask, engine::TriggerRule triggers,
                           Handle<Racer> ignoreRacer);
    static bool CastOne(const RaceQuery& query, RaceHit& hit);
    static bool Resolve(const RaceQuery& query, const RaceQueryHit& result, RaceHit& hit);
    // Distinct colliders, nearest first; the lists are replaced.
    static void OverlapSphere(engine::Vector3 center, float radius, engine::LayerMask layerMask,
                              engine::TriggerRule triggers, std::vector<engine::Ref<engine::Collider>>& results);
    static void OverlapCollider(const engine::Collider& collider, engine::LayerMask layerMask,
                                engine::TriggerRule triggers, std::vector<engine::Ref<engine::Collider>>& results);

    static engine::Ref<engine::Collider> TryGetCollider(const BodyOwner& body);
    static Handle<Racer> RacerOf(engine::Ref<CharController> character);  // whose boxes a query can ignore
    static engine::LayerMask LayersCollidingWith(int layer);
};

}  // namespace flumeway
