// What a practised player knows about flying: how far a glide carries, where on the course it can end, which trail of
// coins leads there, and when a jump is worth it. A landing is flown as people do it: to a place of the slide, and then
// along the slide until one touches it.
#pragma once

#include "game/race/skyroutes/planning/FlightArcSimulator.h"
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
    bool isDiving = false;
};

class AirSense {
public:
    AirSense();  // once the track is complete

    // How fast a flight is depends on its take-off and on the rider's powers. On the slide: that of a plain jump.
    void FeelSpeed(const CharController& rider);

    struct Landing {
        int approach = 0;    // the sample of the course to head for; one beyond the last is the pool
        float miss = 0;      // metres beside the slide's middle, where the glide comes down
        float distance = 0;  // of that place, along the course
        float seconds = 0;   // until then
        bool needsDive = false;
        bool IsSafe() const { return miss < 2.5f; }
    };
    // The safe landing nearest to a distance along the course, or else the one that misses least.
    std::optional<Landing> ChooseLanding(const Glide& glide, float wantedDistance) const;
    std::optional<Landing> ChooseDive(Glide glide, float wantedDistance) const;  // a safe one, or none
    Landing Foresee(Glide glide, int approach) const;
    engine::Vector3 AimFor(const Glide& glide, int approach) const;

    // The side to jump off for a rider who would leave the slide after `seconds`: 1 right, -1 left.
    std::optional<float> FindJump(const CharController& rider, float seconds) const;
    std::shared_ptr<const SkyRoute> FindTrail(engine::Vector3 takeOff) const;
    static std::optional<engine::Vector3> NextCoin(const SkyRoute& trail, engine::Vector3 place);

    static float TurnRate(const Glide& glide, engine::Vector3 aim);  // degrees per second
    Glide After(Glide glide, float seconds, float turnRate) const;
    float DistanceAt(engine::Vector3 place) const;  // along the course

private:
    int NearestSample(engine::Vector3 place) const;
    int SampleBelow(engine::Vector3 place, int approach) const;
    float SecondsToFall(float climb, float drop) const;  // below 0: it never is so high
    bool IsWayFree(Glide glide, const Landing& landing, const CharController& rider) const;

    SkyLane course;
    std::optional<engine::Vector3> pool;
    FlightArcParams flight;
    float jumpSpeed = 0;  // metres per second, level, at a plain take-off
    float speed = 0;      // metres per second, level
    float gravity = 0;    // metres per second squared, above 0
    float topFall = 0;    // metres per second
    float jumpClimb = 0;  // metres per second
};

}  // namespace flumeway
