// Races of a cup in which only the first go on.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CharController;

class EliminationRaceManager : public SingletonMB<EliminationRaceManager> {
    COMPONENT_TYPE(EliminationRaceManager, SingletonMB<EliminationRaceManager>)

public:
    bool qualificationEnded = false;

    bool IsEnabled() const;
    int GetPlayersCount() const;
    int GetMainPlayerPosition() const;  // on the grid, from 0
    int QualificationTarget() const;    // places that qualify
    void ReportPlayerQualification(engine::Ref<CharController> racer);
};

}  // namespace flumeway
