/*
 * Two endless yoyo tweens, one for each axis, swing an object between its authored place and that
 * place plus an offset, from enabling, perhaps after a random wait, until disabling.
 */
#include "game/meta/cups/showcase/FloatingObjectAnimation.h"

#include "engine/core/Random.h"

#include <cmath>

namespace flumeway {

using namespace engine;

FIELDS(FloatingObjectAnimation, _randomDelayOnEnable, xDuration, xOffset, yDuration, yOffset, ease)

void FloatingObjectAnimation::OnEnable() {
    if (_randomDelayOnEnable) delayHandle = After(Random::Value(), *this, [this] { Play(); });
    else Play();
}

void FloatingObjectAnimation::Play() {
    // Also cancels a delayed start that is still pending, so no second pair of tweens can run.
    Stop();
    xHandle = Swing(&Vector3::x, xOffset, xDuration);
    yHandle = Swing(&Vector3::y, yOffset, yDuration);
}

void FloatingObjectAnimation::Stop() {
    for (const TweenHandle& handle : {delayHandle, xHandle, yHandle}) handle.Cancel();
    Owner().SetLocalPosition(startPosition);
}

TweenHandle FloatingObjectAnimation::Swing(float Vector3::*axis, float offset, float duration) {
    if (offset == 0 || std::isnan(offset)) return {};
    const auto move = [this, axis](float value) {
        // Read afresh at each step, because the other axis's tween writes to the same position.
        Vector3 place = Owner().LocalPosition();
        place.*axis = value;
        Owner().SetLocalPosition(place);
    };
    const float from = startPosition.*axis;
    return Tween(from, from + offset, duration, move).Ease(ease).Loops(-1, LoopType::Yoyo).Link(*this).Start();
}

}  // namespace flumeway
