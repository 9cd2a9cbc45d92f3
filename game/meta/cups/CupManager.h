// The cups, and how far the player has come in them.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

struct CupSettings {
    std::string worldId;
    int levels = 0;  // races
};

class CupData {
public:
    CupSettings Settings;
    int GetProgress() const;  // the race that comes next, from 1; 0: locked
};

class CupManager : public SingletonMB<CupManager> {
    COMPONENT_TYPE(CupManager, SingletonMB<CupManager>)

public:
    int GetCurrentRaceNumber() const;   // from 1, counted over all cups
    int CurrentCupNumber() const;       // from 1
    int CurrentRaceInCup() const;       // from 1
    const CupData* CurrentCup() const;  // null: none
    std::string GetPreviousCupWorldId() const;
    bool ShouldSaveProgressPerRace() const;
    static bool IsAreasActive();      // areas of the map take the place of cups
    int RacesOfCup(int index) const;  // from 0; the list of cups begins again after its end
    int CupCount() const;
    int currentCupIndex = 0;
};

}  // namespace flumeway
