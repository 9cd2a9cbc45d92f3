/*
 * Answers casts and overlaps against the collision world in two stages. The category filter
 * narrows the bodies down, then each candidate is traced through its owner to a surface or proxy
 * record, which has to pass the layer, trigger and racer tests. A cast keeps the closest accepted
 * hit; the overlaps gather touches in a list, sort them by distance from the origin and convert
 * them to hits.
 */
#include "game/race/simulation/RaceQueries.h"

#include "engine/core/Static.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr CollisionFilter QueryFilter{SlidePhysicsCategories::Character, SlidePhysicsCategories::SlideRide |
                                                                             SlidePhysicsCategories::SlideOuterWall |
                                                                             SlidePhysicsCategories::Contactable};

struct BodyFilter {
    const RaceWorld& world;
    uint32_t layerMask;
    bool hitTriggers;
    Handle<Racer> ignoreRacer;

    // Surfaces are judged by layer alone; the trigger and racer settings matter only for proxies.
    // A body whose record has left its table is refused. A proxy without an owner passes the racer
    // test whatever racer is ignored.
    bool Accepts(const Body& body) const {
        const BodyOwner owner = BodyOwner::Of(body);
        if (!owner.proxy) {
            const SlideSurface* const surface = world.surfaces.Find(owner.surface);
            return surface && HasLayer(surface->Layer);
        }
        const ContactProxy* const proxy = world.proxies.Find(owner.proxy);
        return proxy && proxy->Enabled && HasLayer(proxy->Layer) && (hitTriggers || !proxy->IsTrigger) &&
               (!proxy->Owner || proxy->Owner != ignoreRacer);
    }
    // The shift comes before the mask: with layerMask 4, layer 2 gives 1 and layer 3 gives 0. `&
    // 31` keeps the shift within the word, so layer 33 reads the same bit as layer 1.
    bool HasLayer(int layer) const { return layerMask >> (layer & 31) & 1; }
};

class ClosestAccepted final : public ClosestHit {
public:
    ClosestAccepted(const BodyFilter& filter, Vector3 from, bool skipStartInside)
        : ClosestHit(from), filter(filter), skipStartInside(skipStartInside) {}
    bool Wants(const Body& body) const override { return filter.Accepts(body); }
    void Add(const CastHit& hit) override {
        // A ray drops hits at fraction 0 and so looks past what it starts in; a sphere keeps them
        // and can report a distance of 0.
        if (hit.fraction > 0 || !skipStartInside) ClosestHit::Add(hit);
    }

private:
    const BodyFilter& filter;
    bool skipStartInside;
};

class AllAccepted final : public TouchList {
public:
    AllAccepted(const BodyFilter& filter, std::vector<Touch>& list) : TouchList(list), filter(filter) {}
    bool Wants(const Body& body) const override { return filter.Accepts(body); }

private:
    const BodyFilter& filter;
};

RaceQueryHit MakeHit(const Body& body, Vector3 point, Vector3 normal, float distance) {
    return {true, BodyOwner::Of(body), point, normal, distance, body.Center()};
}

template <typename Find>
void Overlap(const BodyFilter& filter, Vector3 origin, std::vector<RaceQueryHit>& hits, Find find) {
    // Each kind of `find` gets its own instantiation and so its own list. `find` must not come
    // back into the same overlap, which would write to the list in use.
    static Static<std::vector<Touch>> memory;
    AllAccepted touched(filter, *memory);
    find(touched);
    touched.Sort(origin);
    hits.clear();
    for (const Touch& touch : *memory) hits.push_back(MakeHit(*touch.body, touch.point, touch.normal, touch.distance));
}

}  // namespace

RaceQueryHit RaceQueries::Cast(const RaceWorld& world, const RaceQuery& query) {
    // Written as a negation so that NaN is refused along with 0 and negative distances.
    if (!(query.MaxDistance > 0)) return {};
    const BodyFilter filter{world, query.LayerMask, query.HitTriggers, query.IgnoreRacer};
    const bool isRay = query.Shape == RaceQueryShape::Ray;
    const Vector3 way = query.Direction * query.MaxDistance;
    ClosestAccepted closest(filter, query.Origin, isRay);
    if (isRay) world.collisions.Ray(query.Origin, way, QueryFilter, closest);
    else world.collisions.SphereCast(query.Origin, query.Radius, way, QueryFilter, closest);
    const CastHit& hit = closest.hit;
    // The fraction is a share of `way`, so 0.25 of a MaxDistance of 40 gives 10. This is a true
    // distance only while Direction has length 1.
    return closest ? MakeHit(*hit.body, hit.point, hit.normal, hit.fraction * query.MaxDistance) : RaceQueryHit{};
}

void RaceQueries::OverlapSphere(const RaceWorld& world, Vector3 center, float radius, uint32_t layerMask,
                                bool hitTriggers, std::vector<RaceQueryHit>& hits) {
    Overlap({world, layerMask, hitTriggers, {}}, center, hits,
            [&](TouchCollector& touched) { world.collisions.Near(center, radius, QueryFilter, touched); });
}

void RaceQueries::OverlapShape(const RaceWorld& world, const Shape& shape, const Pose& pose, uint32_t layerMask,
                               bool hitTriggers, std::vector<RaceQueryHit>& hits) {
    Overlap({world, layerMask, hitTriggers, {}}, pose.position, hits,
            [&](TouchCollector& touched) { world.collisions.Overlap(shape, pose, QueryFilter, touched); });
}

}  // namespace flumeway
