// What a ray, a sphere or a shape meets in the race world, as that stood at the last step: slides, and the contact
// proxies that the query asks for. Equal distances are decided by place, so the same question has one answer.
#pragma once

#include "game/race/simulation/RaceWorld.h"

namespace flumeway {

enum class RaceQueryShape : uint8_t { Ray, Sphere };

struct RaceQuery {
    RaceQueryShape Shape = RaceQueryShape::Ray;
    engine::Vector3 Origin, Direction;  // of length 1
    float MaxDistance = 0;              // nothing is met at 0
    float Radius = 0;
    uint32_t LayerMask = ~0u;
    bool HitTriggers = false;
    Handle<Racer> IgnoreRacer;  // whose own proxies are never met
};

struct RaceQueryHit {
    bool HasHit = false;  // the rest is empty when not
    BodyOwner Body;
    engine::Vector3 Point, Normal;
    float Distance = 0;
    engine::Vector3 BoundsCenter;  // of the body
};

class RaceQueries {
public:
    static RaceQueryHit Cast(const RaceWorld& world, const RaceQuery& query);
    // Nearest first. The lists are replaced.
    static void OverlapSphere(const RaceWorld& world, engine::Vector3 center, float radius, uint32_t layerMask,
                              bool hitTriggers, std::vector<RaceQueryHit>& hits);
    static void OverlapShape(const RaceWorld& world, const engine::Shape& shape, const engine::Pose& pose,
                             uint32_t layerMask, bool hitTriggers, std::vector<RaceQueryHit>& hits);
};

}  // namespace flumeway
