// The column of rows: the player's, and a few of rivals that are made up anew whenever they leave it at one end and
// come back at the other. No row ever has a rank outside the table.
#pragma once

#include "game/meta/missions/leaderboard/LeaderboardPlayerSlot.h"
#include "game/meta/missions/leaderboard/LeaderboardRankLogic.h"

namespace flumeway {

class LeaderboardLayoutUI {
public:
    using Slot = engine::Ref<LeaderboardPlayerSlot>;

    // The rows stand below `column`; the player's stands below `layout` while the others scroll.
    LeaderboardLayoutUI(engine::SceneObject& layout, engine::RectTransform& column, engine::Ref<LeaderboardData> data,
                        const LeaderboardRankLogic& rankLogic);

    Slot PlayerSlot() const { return playerSlot; }
    const std::vector<Slot>& Slots() const { return _slots; }  // of rivals, from the top
    const LeaderboardRankLogic& RankLogic() const { return rankLogic; }
    float Spacing() const { return _leaderboardData->spacing; }

    void Fill(const LeaderboardPlayerInfo& playerInfo);  // without a name: the player's profile
    void Clear();

    // The climb.
    void MovePlayerSlotInLayoutTransform();
    void RefreshPlayerRankWithoutValidation() { ShowRank(*playerSlot, rankLogic.NewRank, true); }
    void RefreshPlayerRank();
    void SwitchLastSlotIndex();  // a row that has left comes back at the other end
    void MoveLastSlots();        // those who were passed make room

private:
    float RowHeight() const { return playerSlot->Height() + Spacing(); }
    void FocusOnSlotIndex(int index);
    LeaderboardSlotInfo CreateSlotInfo(int rank, engine::Vector2 position, bool isPlayer) const;
    std::string NameForRival() const;
    void InitNonPlayerSlot(LeaderboardPlayerSlot& slot, engine::Vector2 position, int rank) const;
    void ShowRank(LeaderboardPlayerSlot& slot, int rank, bool isPlayer) const;
    int RivalRankBeside(int rank, int step) const;
    void Recycle(LeaderboardPlayerSlot& slot, const LeaderboardPlayerSlot& beside, int rank) const;
    void MoveLastSlotAtTheTop();
    void MoveFirstSlotAtTheBottom();
    void SetHigherScoreForHigherRanked();

    engine::Ref<engine::SceneObject> layout;
    engine::Ref<engine::RectTransform> _slotParent;
    engine::Ref<LeaderboardData> _leaderboardData;
    const LeaderboardRankLogic& rankLogic;
    Slot playerSlot;
    std::vector<Slot> _slots;
    bool hasArrived = false;  // at the new rank
};

}  // namespace flumeway
