// Switches for testers.
#pragma once

namespace flumeway {

struct CheatsMenu {
    static bool AvoidBotsAccidentalJumps();  // bots then never roll over the rim
};

}  // namespace flumeway
