// The small gauge that stunts and knock-outs fill where no pickups lie on the slide, and the double tap that spends it.
#pragma once

#include "engine/core/Event.h"
#include "engine/core/Maths.h"

namespace flumeway {

class PowerUpGauge {
public:
    engine::Event<float> OnFillChanged;  // 0 to 1
    engine::Event<> OnFilled;            // after it

    int Points() const { return points; }
    int PointsToFill() const { return pointsToFill; }  // 1 or more
    float Fill() const { return float(points) / float(pointsToFill); }
    bool IsFull() const { return points >= pointsToFill; }

    void Configure(int needed);
    void AddPoints(int gained);
    void Reset();

private:
    int points = 0;
    int pointsToFill = 1;
};

class DoubleTapDetector {
public:
    float MaxTapDuration = 0.25f;            // seconds
    float MaxTapInterval = 0.35f;            // from the first release to the second press
    float MaxTapMoveScreenFraction = 0.04f;  // of the screen's shorter side

    void Reset() { _isPressTracked = _hasFirstTap = false; }
    bool Tick(bool wentDown, bool wentUp, engine::Vector2 position, double seconds);  // true at the second press

private:
    bool _isPressTracked = false;
    double _pressTime = 0;
    engine::Vector2 _pressPosition;  // pixels
    bool _hasFirstTap = false;
    double _firstTapReleaseTime = 0;
};

}  // namespace flumeway
