// The records of the remote configuration. Until this session's have arrived, those of the last session stand in, and
// where none are kept, those that ship with the game.
#pragma once

#include "game/foundation/RemoteProfile.h"

namespace flumeway {

class TolvexDialStudioReader {
public:
    static void BeginLoading();   // from now on the last session's records are read
    static void FinishLoading();  // this session's are here, and are kept for the next
    static bool IsReady();        // also where nobody has begun: tools and tests read the chosen profile at once
    static const RemoteProfile& Items();
    static void WarnOfEarlyRead(std::string_view operation, std::string_view type);  // once a launch
};

}  // namespace flumeway
