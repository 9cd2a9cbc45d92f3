// One advertisement or purchase at a time; meanwhile the button that began it can't be pressed again.
#pragma once

#include "engine/core/StaticEvent.h"

namespace flumeway {

struct MonetizationGate {
    static constexpr float MaxFlowDurationSeconds = 120;  // after this long, the next flow takes the gate over
    inline static engine::StaticEvent<bool> BusyChanged;

    static bool IsBusy();
    static bool TryBegin();  // false: another flow runs, begin nothing
    static void End();       // whichever way the flow ended; once too often is harmless
    // For flows that may end late: only the flow with this number ends, not one that has taken the gate over.
    static int Flow();  // the number of the one that runs; 0 without one
    static void End(int flow);
};

}  // namespace flumeway
