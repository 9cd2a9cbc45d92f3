/*
 * Rounds waits to the nearest tenth of a second, so 0.26 becomes 0.3 and 0.04 becomes 0; random
 * waits are rounded after the draw.
 */
#include "game/foundation/motion/WaitForSecondsCache.h"

#include "engine/core/Maths.h"
#include "engine/core/Random.h"

namespace flumeway {

using namespace engine;

float WaitForSecondsCache::QuantizeSeconds(float seconds) {
    return seconds <= 0 ? 0 : Round(seconds * QUANTIZE_SCALE) / QUANTIZE_SCALE;
}
ClockWait WaitForSecondsCache::GetRandom(float minSeconds, float maxSeconds) {
    return Get(Random::Range(minSeconds, maxSeconds));
}

}  // namespace flumeway
