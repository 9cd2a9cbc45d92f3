// What a rider undergoes over some steps: a change of speed, a push around the slide.
#pragma once

#include "engine/core/Maths.h"

#include <functional>

namespace flumeway {

struct DotsSpeedChange {
    bool Active = false;
    float StartTime = 0;             // race time
    float Duration = 0;              // seconds
    float MaxAcceleration = 0;       // units per second
    float LastT = 0;                 // share of the duration at the last step
    engine::Curve Curve;             // of the speed over the duration
    std::function<void()> Callback;  // when it has run out; may be missing
};

struct DotsBump {
    bool Active = false;
    bool Started = false;
    float Force = 0;      // degrees a step
    float Decrease = 0;   // of the force, per second
    float Direction = 0;  // 1 right, -1 left
};

// A bump that may not throw its victim off the slide pushes it no further than this.
struct SoftBumpLimit {
    static constexpr float Least = 75, Most = 85;  // degrees
    static float Get(float startRotation, float direction) {
        return engine::Clamp(startRotation * direction, Least, Most);
    }
    static float Clamp(float rotation, float direction, float limit) {
        return rotation * direction > limit ? direction * limit : rotation;
    }
};

}  // namespace flumeway
