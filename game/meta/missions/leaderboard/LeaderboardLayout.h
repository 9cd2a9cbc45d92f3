// The climb on a leaderboard: the player's row is lifted out of the column and stays, while the rivals scroll past it,
// a row for each rank. However far that is, it takes the same few seconds. The new rank is saved as it begins.
#pragma once

#include "game/meta/missions/leaderboard/LeaderboardLayoutUI.h"

#include <optional>

namespace flumeway {

class LeaderboardLayout : public engine::Component {
    COMPONENT_TYPE(LeaderboardLayout, engine::Component)

public:
    engine::Ref<engine::RectTransform> _slotParent;
    engine::Ref<LeaderboardData> _leaderboardData;
    engine::Ref<LeaderboardRankData> _leaderboardRankData;
    engine::Ref<LeaderboardAnimationData> _leaderboardAnimationData;

    engine::Event<int> rankProgressionProcessed;  // before each row, from 0
    engine::Event<> scrollEnded;
    engine::Event<> rankUpdated;

    LeaderboardRankLogic& RankLogic();
    const LeaderboardLayoutUI& Column() const { return column.value(); }
    bool IsAnimating() const { return isAnimating; }
    void SetPlayerInfo(LeaderboardPlayerInfo info) { _playerInfo = std::move(info); }

    void Initialize(int previousScore, int newScore);
    engine::Task<> ShowAsync();  // cancelled by Hide
    void Hide();

protected:
    void OnDisable() override { EndAnimation(); }

private:
    void EndAnimation();
    void SendEvent(std::string_view name);
    engine::Task<> LaunchAnimationAsync(engine::CancelToken token);
    engine::Task<> ProcessSlotsAndScoreIncreaseAsync(engine::CancelToken token);
    engine::Task<> PlacePlayerSlotAsync(engine::CancelToken token);
    engine::Task<> ScalePlayerSlotAsync(float finalScale, float duration, engine::CancelToken token);
    engine::Task<> MoveRivalsAsync(float direction, float duration, engine::CancelToken token);

    std::optional<LeaderboardRankLogic> _rankLogic;
    std::optional<LeaderboardLayoutUI> column;
    LeaderboardPlayerInfo _playerInfo;
    engine::CancelSource animation;
    bool isAnimating = false;
};

}  // namespace flumeway
