// Draws the world of a new cup before its first race.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CupRouletteManager : public SingletonMB<CupRouletteManager> {
    COMPONENT_TYPE(CupRouletteManager, SingletonMB<CupRouletteManager>)

public:
    // The race flow sets these whether there is a roulette or not.
    inline static engine::Static<bool>
        mustInitRaceForCupRouletteNonNeutral;                      // it has ended: the next world starts the race
    inline static engine::Static<bool> wasCurrentCupFailedOrLeft;  // the player knows the cup's world already
    bool WasCurrentCupFailedOrLeft() const { return *wasCurrentCupFailedOrLeft; }
};

}  // namespace flumeway
