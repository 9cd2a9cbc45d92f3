// Waits in steps of a tenth of a second.
#pragma once

#include "engine/async/Coroutine.h"

namespace flumeway {

struct WaitForSecondsCache {
    static constexpr float QUANTIZE_STEP_SECONDS = 0.1f;
    static constexpr float QUANTIZE_SCALE = 10;

    static float QuantizeSeconds(float seconds);
    static engine::ClockWait Get(float seconds) { return engine::Seconds(double(QuantizeSeconds(seconds))); }
    static engine::ClockWait GetRandom(float minSeconds, float maxSeconds);
};

}  // namespace flumeway
