// A rider on a slide, as the race world knows it: what it steers to, and where the last step put it.
#pragma once

#include "engine/core/Maths.h"
#include "game/race/simulation/Table.h"

#include <cmath>

namespace flumeway {

struct SlideTube;

struct SlideRider {
    Handle<SlideTube> Tube;  // none when not on a tube
    double Percent = 0;      // along the tube's main spline
    float Speed = 0;         // units per second, never negative
    bool Moving = false;     // when false, the angles settle on their targets
    float TargetRoll = 0;    // degrees, as all angles here
    float ControlRoll = 0;
    float ControlYaw = 0;
    float VisualRoll = 0;
    float RollRate = 0;            // per second: how fast the control roll follows TargetRoll
    float YawSmoothRate = 0;       // per second; 0 or less: no smoothing
    float NormalReactionRate = 0;  // per second: how fast the visual roll follows the surface
    float SurfaceRayLength = 10;

    // A sum is a number only where all of its parts are.
    bool IsSound() const { return std::isfinite(Percent + Speed + TargetRoll + ControlRoll + ControlYaw + VisualRoll); }
};

struct SlideRiderPose {
    double Percent = 0;
    engine::Vector3 FollowerPosition;     // on the main spline
    engine::Quaternion FollowerRotation;  // faces the direction of travel
    engine::Vector3 ControlPosition;
    engine::Quaternion ControlRotation;  // the spline's pitch, the smoothed heading and the control roll
    bool SurfaceHit = false;             // whether the slide was found below; only then the next two count
    engine::Vector3 VisualPosition;
    engine::Quaternion VisualRotation;
};

}  // namespace flumeway
