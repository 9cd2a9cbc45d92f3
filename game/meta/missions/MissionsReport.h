// One report on its way to the missions, and the questions that they all ask of it. It lives for the call only.
#pragma once

#include "game/foundation/MissionsReportController.h"

namespace flumeway {

struct MissionsReport {
    MissionsType type;
    const MissionsReportController::Parameters* values = nullptr;  // none is not the same as an empty map
    std::optional<int> amount = {};                                // of the form that carries nothing else

    const std::string* Find(MissionsReportParamType parameter) const;  // may be null
    std::optional<int> Number(MissionsReportParamType parameter) const;
    int GetAmount() const { return Number(MissionsReportParamType::Amount).value_or(1); }
    bool IsWinRace() const;                              // it names no place, or one of the first three
    bool IsWinRacesMissionProgress() const;              // the same by the rules of the round: the player has qualified
    bool CountsAsWin(std::string_view missionId) const;  // by the one of the two that this mission asks for
};

}  // namespace flumeway
