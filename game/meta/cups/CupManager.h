// The cups, and how far the player has come in them.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CupManager : public SingletonMB<CupManager> {
    COMPONENT_TYPE(CupManager, SingletonMB<CupManager>)

public:
    int GetCurrentRaceNumber() const;  // from 1, counted over all cups
    int CurrentCupNumber() const;      // from 1
    int CurrentRaceInCup() const;      // from 1
    int RacesOfCup(int index) const;   // from 0; the list of cups begins again after its end
    int CupCount() const;
    int currentCupIndex = 0;
};

}  // namespace flumeway
