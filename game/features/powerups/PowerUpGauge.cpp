/*
 * Counts points towards a goal for the gauge, and tells a double tap from single presses. The
 * gauge raises OnFillChanged before OnFilled; the detector carries the first tap from one Tick to
 * the next, so its seconds must come from one running clock.
 */
#include "game/features/powerups/PowerUpGauge.h"

#include "engine/input/Screen.h"

#include <utility>

namespace flumeway {

using namespace engine;

void PowerUpGauge::Configure(int needed) {
    needed = Max(needed, 1);
    if (needed == pointsToFill) return;
    // With 8 of 10 points and a new goal of 5, 5 of 5 remain; OnFilled comes only from AddPoints.
    points = Min(points, needed);
    pointsToFill = needed;
    OnFillChanged.Raise(Fill());
}

void PowerUpGauge::AddPoints(int gained) {
    if (gained < 1 || IsFull()) return;
    points += Min(gained, pointsToFill - points);
    OnFillChanged.Raise(Fill());
    if (IsFull()) OnFilled.Raise();
}

void PowerUpGauge::Reset() {
    points = 0;
    OnFillChanged.Raise(0);
}

bool DoubleTapDetector::Tick(bool wentDown, bool wentUp, Vector2 position, double seconds) {
    if (wentDown) {
        // The exchange spends the first tap even if this press is too late, which then starts a
        // new one.
        const bool isSecond = std::exchange(_hasFirstTap, false) && seconds - _firstTapReleaseTime <= MaxTapInterval;
        _isPressTracked = !isSecond;
        _pressTime = seconds;
        _pressPosition = position;
        if (isSecond) return true;
    }
    if (wentUp && std::exchange(_isPressTracked, false)) {  // on a slow phone also in the frame of the press
        const float reach = MaxTapMoveScreenFraction * float(Min(Screen::Width(), Screen::Height()));
        _firstTapReleaseTime = seconds;
        _hasFirstTap = Distance(position, _pressPosition) <= reach && seconds - _pressTime <= MaxTapDuration;
    }
    return false;
}

}  // namespace flumeway
