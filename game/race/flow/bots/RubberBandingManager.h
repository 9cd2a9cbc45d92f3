// Keeps plain bots near the player.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class RubberBandingManager : public SingletonMB<RubberBandingManager> {
    COMPONENT_TYPE(RubberBandingManager, SingletonMB<RubberBandingManager>)

public:
    void StartRace();
    void StopRace();
};

}  // namespace flumeway
