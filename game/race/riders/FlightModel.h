// The rules of a racer's flight, one step at a time: for those who fly, and for those who plan where a flight will
// lead.
#pragma once

#include "engine/core/Maths.h"

namespace flumeway {

struct FlightModel {
    static constexpr float DiveGraceSeconds = 1;  // of a flight: nobody dives yet

    static float GravityRamp(float ramp, float airborneSeconds) { return ramp > 0 ? 1 + ramp * airborneSeconds : 1; }
    // The vertical speed after a step of gliding.
    static float Glide(float verticalSpeed, float gravity, float step, float limit) {
        return engine::Clamp(verticalSpeed + gravity * step, -limit, limit);
    }
};

// Straight down, for as long as it is wanted; then the flight goes on with the vertical speed that it had before.
struct VerticalDive {
    static constexpr float DiveActiveThreshold = 0.65f;

    float intensity = 0;  // 0 to 1, smoothed
    bool isDiving = false;
    float speedBefore = 0;

    // `current` is the body's vertical speed, `gliding` what this step would make of it without the dive.
    float Step(float wanted, float current, float gliding, bool accelerates, float diveSpeed, float step) {
        constexpr float DiveIntensitySmoothingRate = 8, SpeedScale = 10;
        intensity += (wanted - intensity) * engine::Clamp01(1 - engine::Exp(-DiveIntensitySmoothingRate * step));
        const bool wasDiving = std::exchange(isDiving, intensity > DiveActiveThreshold);
        if (!isDiving) return wasDiving ? speedBefore : gliding;
        if (!wasDiving) speedBefore = current;
        return accelerates ? gliding - SpeedScale * diveSpeed * intensity * step : gliding;
    }
};

}  // namespace flumeway
