// How long a wait lasted while the player could see the game: time in the background must not trip a watchdog.
#pragma once

#include "engine/core/Maths.h"

namespace flumeway {

class ForegroundElapsedTimer {
public:
    explicit ForegroundElapsedTimer(float maxForegroundStepSeconds)
        : _maxForegroundStepSeconds(maxForegroundStepSeconds) {}
    float foregroundSeconds = 0, wallSeconds = 0;

    void Reset(double now) {
        foregroundSeconds = wallSeconds = 0;
        _lastWallSeconds = now;
    }
    void Update(double now, bool focused, bool paused) {
        const float step = engine::Max(float(now - _lastWallSeconds), 0.0f);
        _lastWallSeconds = now;
        wallSeconds += step;
        if (focused && !paused) foregroundSeconds += engine::Min(step, _maxForegroundStepSeconds);
    }

private:
    float _maxForegroundStepSeconds;  // a longer frame counts as this
    double _lastWallSeconds = 0;
};

}  // namespace flumeway
