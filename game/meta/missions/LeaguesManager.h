// The leagues that the player climbs with experience.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace engine {
class Sprite;
}

namespace flumeway {

struct LeaguesXpRewardDefinition {
    int WinRace1st = 200;
    int WinRace2nd = 100;
    int WinRace3rd = 50;
    int CompleteCup = 500;
};

class LeaguesManager : public SingletonMB<LeaguesManager> {
    COMPONENT_TYPE(LeaguesManager, SingletonMB<LeaguesManager>)

public:
    static LeaguesXpRewardDefinition XpRewards();
    static int RankCount();
    static int CurrentRankIndex();  // 0 without one
    static engine::Ref<engine::Sprite> RankIcon(int index);

    bool IsPendingCompletedRank() const;
    bool ShouldAutoOpenForPendingRank() const;
    void ReportLeagueMissionProgress();
    void OpenLeaguesScreen(bool showLoadingView, std::function<void()> onFinish);
};

}  // namespace flumeway
