#include "game/meta/missions/leaderboard/LeaderboardLayoutUI.h"

#include "game/foundation/ListUtils.h"
#include "game/foundation/interface/RandomizePseudo.h"
#include "game/foundation/texts/PlainText.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/profiles/PlayerProfileGenerator.h"
#include "game/ui/profiles/RiderFace.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

void SavePlayerName(const std::string& name) {
    PlayerPrefsString(LeaderboardConst::playerNameLeaderboardKey).SetValue(name);
}

// The next showing takes it from the profile.
void RenamePlayer(const std::string& name) {
    SavePlayerName(name);
    DataManager::SetNickName(PlainText::IsBlank(name) ? "" : name);
    if (const Ref<PlayerProfile> profile = PlayerProfileGenerator::PlayersProfile())
        profile->Update(DataManager::GetNickName());
}

LeaderboardPlayerInfo InfoOfProfile() {
    const Ref<PlayerProfile> profile = PlayerProfileGenerator::PlayersProfile();
    if (!profile) return {LeaderboardConst::defaultPlayerName, nullptr, nullptr};
    const Ref<Sprite> face = RiderFace::OfPlayer();
    return {profile->Name, profile->Country ? profile->Country->Flag : nullptr, face ? face : profile->Picture};
}

}  // namespace

LeaderboardLayoutUI::LeaderboardLayoutUI(SceneObject& layout, RectTransform& column, Ref<LeaderboardData> data,
                                         const LeaderboardRankLogic& rankLogic)
    : layout(&layout), _slotParent(&column), _leaderboardData(data), rankLogic(rankLogic) {
    for (int i = 1; i < data->slotCount; ++i) _slots.push_back(&CopyOf(*data->slotPrefab, &column.Owner()));
    playerSlot = &CopyOf(*data->slotPrefab, &column.Owner());
    playerSlot->nameChanged.Add(&RenamePlayer);
    column.SetHeight(column.Height() + RowHeight() * float(data->slotCount));
}

void LeaderboardLayoutUI::Fill(const LeaderboardPlayerInfo& playerInfo) {
    const int rank = rankLogic.PlayerRank, count = _leaderboardData->slotCount;
    const int usualRow = _leaderboardData->playerSlotIndex;
    const bool isNearTop = rank <= usualRow;
    const int playersRow = isNearTop ? 0 : Max(usualRow, rank + count - 1 - LeaderboardConst::lastRank);
    hasArrived = false;
    Clear();
    auto rival = _slots.begin();
    for (int row = 0; row < count; ++row) {
        const Vector2 position(0, -float(row) * RowHeight());
        if (row != playersRow) {
            InitNonPlayerSlot(**rival++, position, rank + row - playersRow);
            continue;
        }
        LeaderboardSlotInfo info = CreateSlotInfo(rank, position, true);
        info.playerInfo = playerInfo.playerName.empty() ? InfoOfProfile() : playerInfo;
        playerSlot->Initialize(info);
    }
    if (!playerInfo.playerName.empty()) SavePlayerName(playerInfo.playerName);
    FocusOnSlotIndex(isNearTop ? 2 : 1 - (playersRow - usualRow));
}

void LeaderboardLayoutUI::Clear() {
    playerSlot->Owner().SetParent(&_slotParent->Owner());
    playerSlot->Owner().SetAsLastSibling();
}

void LeaderboardLayoutUI::FocusOnSlotIndex(int index) {
    _slotParent->SetAnchoredPosition({_slotParent->AnchoredPosition().x, -float(index) * RowHeight()});
}

LeaderboardSlotInfo LeaderboardLayoutUI::CreateSlotInfo(int rank, Vector2 position, bool isPlayer) const {
    return {.anchoredPosition = position,
            .backgroundColors = rankLogic.Data().GetBackgroundColorsByRank(rank, isPlayer),
            .medal = rankLogic.Data().GetMedalByRank(rank),
            .rank = rank,
            .score = rankLogic.NewScore,
            .isPlayer = isPlayer,
            .leagueAnchorRank = rankLogic.PlayerRank};
}

// One that no other row shows: of a hundred names, ten often hold the same one twice.
std::string LeaderboardLayoutUI::NameForRival() const {
    constexpr int MostTries = 5;
    const auto isTaken = [&](std::string_view name) {
        return std::ranges::any_of(_slots, [&](const Slot& slot) { return slot->_playerName->Text() == name; });
    };
    std::string name;
    for (int tries = 0; tries == 0 || (tries < MostTries && isTaken(name)); ++tries)
        name =
            PlayerProfileGenerator::Instance()->_namesPool->GetRandomString(1, LeaderboardConst::maxFakeNameLength + 1);
    return name;
}

void LeaderboardLayoutUI::InitNonPlayerSlot(LeaderboardPlayerSlot& slot, Vector2 position, int rank) const {
    const PlayerProfileGenerator& people = *PlayerProfileGenerator::Instance();
    LeaderboardSlotInfo info = CreateSlotInfo(rank, position, false);
    info.playerInfo = {NameForRival(), ExtensionMethodsList::GetRandomValue(_leaderboardData->flagPool->_pictures),
                       ExtensionMethodsList::GetRandomValue(people._picturesPool->_pictures)};
    slot.Initialize(info);
}

// The climb.

void LeaderboardLayoutUI::MovePlayerSlotInLayoutTransform() {
    playerSlot->Owner().SetParent(layout.Get());
    playerSlot->Owner().SetAsLastSibling();
}

void LeaderboardLayoutUI::ShowRank(LeaderboardPlayerSlot& slot, int rank, bool isPlayer) const {
    slot.Refresh(rank, rankLogic.Data().GetBackgroundColorsByRank(rank, isPlayer),
                 rankLogic.Data().GetMedalByRank(rank));
}

void LeaderboardLayoutUI::RefreshPlayerRank() {
    RefreshPlayerRankWithoutValidation();
    if (!playerSlot->HasPlacementAnimation()) playerSlot->OnValidation();
}

// Those beyond the player's old rank stay where they are: the passed ones close that gap.
void LeaderboardLayoutUI::MoveLastSlots() {
    const int step = rankLogic.RankUp ? 1 : -1;
    hasArrived = true;
    const auto [best, worst] = std::minmax(rankLogic.NewRank, rankLogic.PlayerRank);
    for (const Slot& slot : _slots) {
        if (slot->Rank() < best || slot->Rank() > worst) continue;
        slot->MoveSlot(Spacing(), -float(step));
        ShowRank(*slot, slot->Rank() + step, false);
    }
}

void LeaderboardLayoutUI::SwitchLastSlotIndex() {
    if (_slots.empty()) return;
    if (!rankLogic.RankUp) return MoveFirstSlotAtTheBottom();
    MoveLastSlotAtTheTop();
    SetHigherScoreForHigherRanked();
}

// Nobody is made up for the rank that is the player's: the old one while it scrolls, the new one after it.
int LeaderboardLayoutUI::RivalRankBeside(int rank, int step) const {
    return rank + step == (hasArrived ? rankLogic.NewRank : rankLogic.PlayerRank) ? rank + 2 * step : rank + step;
}

void LeaderboardLayoutUI::Recycle(LeaderboardPlayerSlot& slot, const LeaderboardPlayerSlot& beside, int rank) const {
    InitNonPlayerSlot(slot, beside.AnchoredPosition() + Vector2(0, RowHeight() * float(beside.Rank() - rank)), rank);
}

void LeaderboardLayoutUI::MoveLastSlotAtTheTop() {
    const int rank = RivalRankBeside(_slots.front()->Rank(), -1);
    if (rank < LeaderboardConst::firstRank) return;
    Recycle(*_slots.back(), *_slots.front(), rank);
    std::rotate(_slots.begin(), _slots.end() - 1, _slots.end());
}

// Below a player in the top row, the first rival is still in view.
void LeaderboardLayoutUI::MoveFirstSlotAtTheBottom() {
    const int rank = RivalRankBeside(_slots.back()->Rank(), 1);
    if (rank > LeaderboardConst::lastRank || _slots.front()->Rank() >= rankLogic.PlayerRank) return;
    Recycle(*_slots.front(), *_slots.back(), rank);
    std::rotate(_slots.begin(), _slots.begin() + 1, _slots.end());
}

void LeaderboardLayoutUI::SetHigherScoreForHigherRanked() {
    for (const Slot& slot : _slots)
        if (slot->Rank() < rankLogic.NewRank) slot->UpdateScore(CappedSum(playerSlot->Score(), 1));
}

}  // namespace flumeway
