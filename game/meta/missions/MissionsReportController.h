// The one entry through which the game tells the missions that something countable happened.
#pragma once

#include "game/foundation/CurrencyType.h"

namespace flumeway {

enum class MissionsReportParamType {
    Rank = 0,  // from 0
    Amount = 1,
    Cup_Name = 2,
    Card_Type = 3,
    Card_level = 4,
    Character_Name = 5,
    Floaty_Name = 6,
    Glider_Name = 7,
    PowerUp_Name = 8,
    League_Name = 9,
};

struct MissionsReportController {
    using Parameters = std::map<MissionsReportParamType, std::string>;  // numbers are written in decimal
    static void ReportCurrencyMission(CurrencyType currencyType, const Parameters& parameters);
};

}  // namespace flumeway
