// What the skyline experiment did with the present race: begun with its seed, completed by the city's director, read
// by analytics.
#pragma once

#include "game/meta/cups/skyline/SkylinePinGate.h"

namespace flumeway {

struct SkylineRaceState {
    static constexpr int Unset = -1;

    bool IsReported = false;
    SkylineCupArm Arm = SkylineCupArm::None;
    bool IsPinned = false;
    bool IsCityShown = false;
    std::string SkipReason;  // one of SkylineSkipReasons, or empty
    int Detail = Unset;      // of the city
    int LoadMs = Unset;      // of its decor

    void Reset() { *this = {}; }
    void Begin(SkylineCupArm arm, const SkylinePinDecision& decision);
    void SetCity(bool isShown, std::string_view skipReason, int detail);  // an empty reason leaves the earlier one
    void SetLoadMs(int loadMs) { LoadMs = loadMs; }
};

}  // namespace flumeway
