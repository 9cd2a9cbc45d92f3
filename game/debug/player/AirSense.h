// What a practised player knows about flying: how far a glide carries, where on the course it can end, which trail of
// coins leads there, and when a jump is worth it.
#pragma once

#include "game/race/skyroutes/planning/SkyLane.h"

#include <memory>
#include <optional>

namespace flumeway {

class CharController;
struct SkyRoute;

struct Glide {
    engine::Vector3 position;
    float heading = 0;  // degrees about the vertical
    float climb = 0;    // metres per second
};

class AirSense {
public:
    AirSense();  // once the track is complete

    struct Jump {
        float side = 0;                         // 1: over the right rim, -1: the left
        std::shared_ptr<const SkyRoute> trail;  // none for a shortcut without coins
    };
    // For a rider who would leave the slide after `seconds`.
    std::optional<Jump> FindJump(const CharController& rider, float seconds) const;
    std::shared_ptr<const SkyRoute> FindTrail(const Glide& glide) const;  // that begins here

    std::optional<engine::Vector3> NextCoin(const SkyRoute& trail, const Glide& glide) const;
    // The furthest place of the course that the glide reaches, or the one that it misses least.
    engine::Vector3 ChooseLanding(const Glide& glide) const;
    Glide After(Glide glide, float seconds) const;

private:
    struct Landing {
        engine::Vector3 place;
        float distance = 0;             // along the course
        float need = engine::Infinity;  // of the way that the glide has left
        float seconds = 0;
    };
    Landing FindLanding(const Glide& glide, float mostNeed) const;
    float SecondsToFall(float climb, float drop) const;  // below 0: it never is so high
    bool IsWayFree(const Glide& glide, const Landing& landing, const CharController& rider) const;
    int NearestSample(engine::Vector3 place) const;

    SkyLane course;
    std::optional<engine::Vector3> pool;
    float speed = 0;      // metres per second, level
    float gravity = 0;    // metres per second squared, above 0
    float topFall = 0;    // metres per second
    float jumpClimb = 0;  // metres per second
};

}  // namespace flumeway
