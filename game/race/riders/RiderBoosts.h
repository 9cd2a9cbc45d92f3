// What changes a rider's speed for a while: boosts, pushes from behind, brakes, and tubes that do so while they are
// touched.
#pragma once

#include "game/race/riders/RiderDuty.h"

namespace engine {
class Component;
}

namespace flumeway {

class RiderBoosts : public RiderDuty {
public:
    using RiderDuty::RiderDuty;

    // A negative duration is the level's own.
    void Boost(engine::Ref<engine::Component> boosterCollectable, float duration, bool useVFX, bool isStartBoost,
               bool isPerfectLandingBoost);
    void WavePowerUpBoost(const engine::Curve& curve, float duration, float maxAcc);
    void ForceStopBoosting();
    void Accelerate(Racer pusher);
    void Brake(float brakeMultiply, float durMultiply);
    void BrakeFromObstacle();

    void EnterSpeedTube(const Tube& tube);
    void LeaveSpeedTube(const Tube& tube);

private:
    void BoostingFinished();
    void HideEffects();
    void AccelerationFinished();
    void Slow();
    void ForceStopSlow();
    bool IsBoostTube(const Tube& tube) const;
    bool IsOnAnyBoostTube() const;
};

}  // namespace flumeway
