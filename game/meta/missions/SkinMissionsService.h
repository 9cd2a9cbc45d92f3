// Missions that lead to new looks.
#pragma once

namespace flumeway {

struct SkinMissionsService {
    static void TryGrantMaxedSlingshotReachPoolSkinRewards();
};

}  // namespace flumeway
