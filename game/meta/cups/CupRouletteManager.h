// Chooses the world of the next cup.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CupRouletteManager : public SingletonMB<CupRouletteManager> {
    COMPONENT_TYPE(CupRouletteManager, SingletonMB<CupRouletteManager>)

public:
    bool WasCurrentCupFailedOrLeft() const;
};

}  // namespace flumeway
