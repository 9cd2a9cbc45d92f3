// Where a rider in the air will be, and race distances that never go back meanwhile.
#pragma once

#include "engine/core/Maths.h"

namespace flumeway {

struct AirborneArc {
    static engine::Vector3 Sample(engine::Vector3 origin, engine::Vector3 velocity, float gravityForce, float seconds) {
        if (seconds <= 0) return origin;
        return origin + velocity * seconds + engine::Vector3::Down() * (gravityForce * seconds * seconds / 2);
    }
};

struct AirborneRaceProgress {
    static float Ratchet(float previousDistance, float candidateDistance) {
        return engine::Max(previousDistance, candidateDistance);
    }
    static float RatchetRemaining(float previousRemaining, float candidateRemaining) {
        return engine::Min(previousRemaining, candidateRemaining);
    }
    // For a rider whose arc leads into the pool.
    static float PoolCreditDistance(float sequenceTotalLength, float margin) { return sequenceTotalLength - margin; }
};

}  // namespace flumeway
