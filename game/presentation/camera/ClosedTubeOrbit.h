// The camera's turn about a closed tube's axis: it rides round the tube with the rider on its inner wall, and eases
// back when he leaves it. Angles are in degrees, from the tube's bottom.
#pragma once

#include "engine/core/Maths.h"
#include "engine/core/Object.h"

namespace flumeway {

class TubeSceneController;
struct WatchedRider;

class ClosedTubeOrbit {
public:
    static constexpr float MinPlaneSqrMagnitude = 0.000001f;

    // The fallback is for a rider of whom no angle can be told.
    static float RiderAngle(engine::Vector3 riderOffset, engine::Vector3 axis, float fallbackDeg);
    static engine::Vector3 OrbitAround(engine::Vector3 position, engine::Vector3 center, engine::Vector3 axis,
                                       float angleDeg);

    // One of these in each physics step. The axis points ahead; seconds are the camera's own.
    void Step(const WatchedRider& rider, engine::Vector3 axis, float seconds, bool mayTurn);  // on a slide
    float EaseOut(float seconds);  // in the air: what is left of the turn
    void Reset();                  // level, at once

    bool IsRiderOnShell() const { return _closedTubeRiderOnShell; }  // a wall that is known
    float Roll() const { return _closedTubeOrbitActive ? _closedTubeOrbitDeg : 0; }
    engine::Vector3 Turned(engine::Vector3 position, engine::Vector3 axis) const;
    float Lift(const WatchedRider& rider) const;  // metres above the rider's point on the slide

private:
    bool FindShell(const WatchedRider& rider);

    float _closedTubeOrbitDeg = 0;
    bool _closedTubeOrbitActive = false, _closedTubeRiderOnShell = false, _hasClosedTubeShellOffset = false;
    engine::Ref<TubeSceneController> _closedTubeOrbitTube;
    engine::Vector3 _closedTubeShellOffset, _closedTubeAxisCenter;
    float _closedTubeRiderRadius = 0;
    float shellSeconds = 10;  // since the rider came onto the wall, or left it
};

}  // namespace flumeway
