// Questions about the first races of a new player.
#pragma once

namespace flumeway {

class FtueRaceHelper {
public:
    static bool IsFtueCupRace();  // in the first cup, while the flow for new players is on
    static bool IsDirectRaceStartCupRace();  // in the first cup, whose races may start without the menu
};

}  // namespace flumeway
