/*
 * Answers no to both questions, after NOT_BUILT_YET, whatever state the game is in.
 */
#include "game/race/flow/FtueRaceHelper.h"

#include "engine/core/Log.h"

namespace flumeway {

bool FtueRaceHelper::IsFtueCupRace() {
    NOT_BUILT_YET();
    return false;
}
bool FtueRaceHelper::IsDirectRaceStartCupRace() {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
