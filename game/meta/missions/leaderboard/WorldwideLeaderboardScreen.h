// The screen of the worldwide leaderboard, which the player climbs after a round that was won.
#pragma once

#include "game/ui/views/UIView.h"

namespace flumeway {

class Leaderboard;
class LeaderboardLayout;

class WorldwideLeaderboardScreen : public UIScreen {
    COMPONENT_TYPE(WorldwideLeaderboardScreen, UIScreen)

public:
    engine::Ref<engine::SceneObject> topConfettiFxObject;
    engine::Ref<engine::SceneObject> rvButtonObject;  // may be none
    engine::Ref<Leaderboard> worldwideLeaderboard;
    engine::Ref<LeaderboardLayout> leaderboardLayout;

    void SetPlayerScore(int currentScore, int lastRaceScore);
    int PreviousScore() const { return previousScore; }
    int NewScore() const { return newScore; }
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void ShowLeaderboard(std::function<void()> callback);  // when the player leaves it

    // One video for each showing.
    bool HasWorldwideRvBeenConsumed() const { return _worldwideRvConsumed; }
    void ResetWorldwideRvSession();
    void MarkWorldwideRvConsumed();
    void SyncRvButtonVisibility();

protected:
    void OnStart() override;

private:
    void OnRankProgression(int rank) { newRanks = rank; }
    void OnRankUpdated();

    int previousScore = 0;
    int newScore = 0;
    int newRanks = 0;  // climbed so far
    bool _worldwideRvConsumed = false;
};

}  // namespace flumeway
