// Questions about the first races of a new player, who is to finish them among the qualified.
#pragma once

namespace flumeway {

class FtueRaceHelper {
public:
    static bool IsFtueFeatureEnabled();
    static bool IsFtueCupRace();  // in the first cup, while the flow for new players is on
    static bool IsFtueCupRaceWithinFirstThreeRaces();

    // Races of the first cup may start without the menu.
    static bool IsDirectRaceStartEnabled();
    static bool IsDirectRaceStartCupRace();
    static bool IsDirectRaceStartConsumed();
    static void MarkDirectRaceStartConsumed();
    static bool ShouldAutoStartDirectRace();

    // Places count from 0.
    static int GetQualificationTarget();
    static int GetMaxBotsAllowedToFinishBeforePlayer() { return GetQualificationTarget() - 1; }
    static int GetQualificationFloorIndex(int playerPositionIndex);
    static void EnsurePlayerQualifies(int& position);
    // What is shown of his place: towards the finish it comes down to the last good one.
    static int PlaceBeforeFinish(int place, float metresLeft);

    // Who qualified starts the next race from that place.
    static bool ShouldPersistStartPositionPerRace();
    static void SaveNextRaceStartPosition(int index);
    static bool TryGetSavedStartPositionIndex(int& index);
    static void ClearSavedStartPosition();
};

}  // namespace flumeway
