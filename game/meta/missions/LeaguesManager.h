// The leagues that the player climbs with experience.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class LeaguesManager : public SingletonMB<LeaguesManager> {
    COMPONENT_TYPE(LeaguesManager, SingletonMB<LeaguesManager>)

public:
    bool IsPendingCompletedRank() const;
    bool ShouldAutoOpenForPendingRank() const;
    void ReportLeagueMissionProgress();
    void OpenLeaguesScreen(bool showLoadingView, std::function<void()> onFinish);
};

}  // namespace flumeway
