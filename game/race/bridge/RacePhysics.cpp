/*
 * Sends casts to the race world while it runs and otherwise to the engine, and turns either answer
 * into a RaceHit. In the race world a cast passes through Query, which normalizes and caps it,
 * then CastOne, then Resolve, which finds the collider that the hit body stands for. Overlaps find
 * their colliders by the same lookup in TryGetCollider, but return each one once. The only state
 * kept here is a scratch list that both overlap methods share.
 */
#include "game/race/bridge/RacePhysics.h"

#include "engine/core/Static.h"
#include "engine/scene/Scene.h"
#include "engine/space/Triangles.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/bridge/DotsRiderSync.h"
#include "game/race/riders/CharController.h"
#include "game/race/simulation/RaceSimulationWorld.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

bool HitsTriggers(TriggerRule triggers) {
    return triggers == TriggerRule::UseGlobal ? Physics::QueriesHitTriggers() : triggers == TriggerRule::Collide;
}

bool FromEngine(bool found, const RaycastHit& from, RaceHit& hit) {
    hit = found ? RaceHit{from.collider, from.point, from.normal, from.distance} : RaceHit{};
    return found;
}

void CollectColliders(const std::vector<RaceQueryHit>& hits, const Collider* except,
                      std::vector<Ref<Collider>>& results) {
    for (const RaceQueryHit& hit : hits) {
        const Ref<Collider> collider = RacePhysics::TryGetCollider(hit.Body);
        // A body without a collider is dropped, and so is a collider already in the list, as when
        // several triangles of a mesh touch it.
        if (collider && collider.Get() != except &&
            std::find(results.begin(), results.end(), collider) == results.end())
            results.push_back(collider);
    }
}

// Both overlap methods fill this one list, so its hits must be read before the next overlap query.
Static<std::vector<RaceQueryHit>> overlaps;  // keeps its memory

}  // namespace

// Ask this of a hit only: a miss has neither a stored center nor a collider to fall back on. Hits
// from the engine store no center and use the collider's bounds.
Vector3 RaceHit::boundsCenter() const { return bodyBoundsCenter ? *bodyBoundsCenter : collider->WorldBounds().center; }

bool RacePhysics::Raycast(Vector3 origin, Vector3 direction, RaceHit& hit, float maxDistance, LayerMask layerMask,
                          TriggerRule triggers) {
    if (RaceSimulationWorld::IsRunning())
        return CastOne(Query(RaceQueryShape::Ray, origin, 0, direction, maxDistance, layerMask, triggers, {}), hit);
    RaycastHit found;
    // FromEngine takes found by reference and so reads it after the cast has filled it, in
    // whatever order the arguments are evaluated.
    return FromEngine(Physics::Raycast(origin, direction, found, maxDistance, layerMask, triggers), found, hit);
}

bool RacePhysics::SphereCast(Vector3 origin, float radius, Vector3 direction, RaceHit& hit, float maxDistance,
                             LayerMask layerMask, TriggerRule triggers) {
    if (RaceSimulationWorld::IsRunning())
        return CastOne(Query(RaceQueryShape::Sphere, origin, radius, direction, maxDistance, layerMask, triggers, {}),
                       hit);
    RaycastHit found;
    return FromEngine(Physics::SphereCast(origin, radius, direction, found, maxDistance, layerMask, triggers), found,
                      hit);
}

RaceQuery RacePhysics::Query(RaceQueryShape shape, Vector3 origin, float radius, Vector3 direction, float maxDistance,
                             LayerMask layerMask, TriggerRule triggers, Handle<Racer> ignoreRacer) {
    // A zero direction gives a query of no reach instead of a division by zero. Direction (0, 0,
    // -5) with maxDistance 20000 becomes (0, 0, -1) and 10000: the reach is capped but not scaled
    // by the length.
    const float length = direction.Length();
    return {.Shape = shape,
            .Origin = origin,
            .Direction = length > 0 ? direction / length : Vector3{},
            .MaxDistance = length > 0 ? Min(maxDistance, MaxCastDistance) : 0,
            .Radius = radius,
            .LayerMask = layerMask.bits,
            .HitTriggers = HitsTriggers(triggers),
            .IgnoreRacer = ignoreRacer};
}

bool RacePhysics::CastOne(const RaceQuery& query, RaceHit& hit) {
    return Resolve(
        query,
        RaceSimulationWorld::IsRunning() ? RaceQueries::Cast(RaceSimulationWorld::World(), query) : RaceQueryHit{},
        hit);
}

bool RacePhysics::Resolve(const RaceQuery& query, const RaceQueryHit& result, RaceHit& hit) {
    hit = {};
    // A hit whose body leads to no collider counts as a miss, and hit stays cleared.
    const Ref<Collider> collider = result.HasHit ? TryGetCollider(result.Body) : nullptr;
    if (!collider) return false;
    hit = {collider, result.Point, result.Normal, result.Distance, result.BoundsCenter};
    if (query.Shape == RaceQueryShape::Sphere && result.Distance <= 0) {  // it started inside
        // There is no point of entry to report, so the point is zero and must not be used as a
        // place; the normal faces back along the cast.
        hit.point = {};
        hit.normal = -query.Direction;
    }
    return true;
}

void RacePhysics::OverlapSphere(Vector3 center, float radius, LayerMask layerMask, TriggerRule triggers,
                                std::vector<Ref<Collider>>& results) {
    results.clear();
    if (!RaceSimulationWorld::IsRunning()) return;
    RaceQueries::OverlapSphere(RaceSimulationWorld::World(), center, radius, layerMask.bits, HitsTriggers(triggers),
                               *overlaps);
    CollectColliders(*overlaps, nullptr, results);
}

void RacePhysics::OverlapCollider(const Collider& collider, LayerMask layerMask, TriggerRule triggers,
                                  std::vector<Ref<Collider>>& results) {
    results.clear();
    const ShapeRef shape = collider.GetShape();
    if (!RaceSimulationWorld::IsRunning() || !shape) return;
    const auto collect = [&](const Shape& part) {
        RaceQueries::OverlapShape(RaceSimulationWorld::World(), part, collider.Place(), layerMask.bits,
                                  HitsTriggers(triggers), *overlaps);
        CollectColliders(*overlaps, &collider, results);
    };
    // A mesh is tested triangle by triangle, each as a hull of its three corners. A group holds up
    // to four, and a negative index ends it early.
    if (shape->GetKind() != Shape::Kind::Mesh) return collect(*shape);
    for (const Triangles4& group : shape->Triangles().Groups())
        for (int lane = 0; lane < 4 && group.index[lane] >= 0; ++lane)
            collect(*Shape::Hull(std::array{group.a[lane], group.b[lane], group.c[lane]}));
}

Ref<Collider> RacePhysics::TryGetCollider(const BodyOwner& body) {
    const RaceWorld& world = RaceSimulationWorld::World();
    if (const ContactProxy* const proxy = world.proxies.Find(body.proxy)) return proxy->Source;
    const SlideSurface* const surface = world.surfaces.Find(body.surface);
    return surface ? surface->Source : nullptr;
}

Handle<Racer> RacePhysics::RacerOf(Ref<CharController> character) {
    return character ? DotsRaceSimulation::Riders().TryGetEntity(character->pathFollower) : Handle<Racer>{};
}

LayerMask RacePhysics::LayersCollidingWith(int layer) { return {Layers::CollidingWith(layer)}; }

}  // namespace flumeway
