// Questions about the first races of a new player.
#pragma once

namespace flumeway {

class FtueRaceHelper {
public:
    static bool IsFtueCupRace();  // in the first cup, while the flow for new players is on
};

}  // namespace flumeway
