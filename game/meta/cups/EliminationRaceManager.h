// Races of a cup in which only the first go on.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CharController;
class PlayerProfile;

class EliminationRaceManager : public SingletonMB<EliminationRaceManager> {
    COMPONENT_TYPE(EliminationRaceManager, SingletonMB<EliminationRaceManager>)

public:
    bool qualificationEnded = false;
    std::vector<engine::Ref<PlayerProfile>> qualifiedPlayersPreviousRace;  // without the player

    bool IsEnabled() const;
    bool IsFirstRace() const;  // of its cup
    int GetPlayersCount() const;
    int GetMainPlayerPosition() const;  // on the grid, from 0
    int QualificationTarget() const;    // places that qualify
    void ReportPlayerQualification(engine::Ref<CharController> racer);
    bool ChangeLevelToRound() const;  // races are named by their round
    int LevelRace() const;            // the round, from 1
    bool IsMainPlayerQualified() const;
    bool IsQualifyingFieldFull() const;  // no place is left for the player
    int GetQualifyingSpotAt(int round) const;
    void AbortActiveRace();
    void ResetPerLevel();
    void ResetPerCup();

    // The ways to the menu, also of races outside cups. The first two go behind the loading cover.
    static void TransitionToMainMenu();
    static void TransitionToMainMenuAfterWin();
    static void LeaveToMainMenu();
    static void LeaveToMainMenuAfterWin();
    void NextLevel();
};

}  // namespace flumeway
