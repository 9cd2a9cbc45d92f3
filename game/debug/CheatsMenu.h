// Switches for testers.
#pragma once

namespace flumeway {

struct CheatsMenu {
    static bool HideNormalRaceDeathUi();     // recordings show falls without what is offered then
    static bool AvoidBotsAccidentalJumps();  // bots then never roll over the rim
};

}  // namespace flumeway
