// Pulses of the gameplay camera's field of view.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

enum class AnimatedFOVType { Jump = 0, Obstacles = 1, Speed_Boost = 2, FinalJump = 3, RaceStart = 4, Diving = 5 };

class FovManager : public SingletonMB<FovManager> {
    COMPONENT_TYPE(FovManager, SingletonMB<FovManager>)

public:
    virtual void DoAnimatedFOV(AnimatedFOVType type);
    virtual void StopAnimatedFOV();
};

}  // namespace flumeway
