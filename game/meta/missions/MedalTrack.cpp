#include "game/meta/missions/MedalTrack.h"

#include "game/meta/missions/views/MedalTrackView.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/ui/navigation/NavigationBar.h"

namespace flumeway {

using namespace engine;

void MedalTrack::AddProgress(int medals) {
    const int before = RewardProgress(), after = before + medals;
    StoreProgress(after);
    for (const MedalTrackStop& stop : GetStops())
        if (before < stop.goal && stop.goal <= after) owedEntries[stop.type] = Owe(stop);
    OnRewardProgressUpdate.Raise(after);
}

int MedalTrack::Owe(const MedalTrackStop& stop) const {
    if (IsCardPackReward(stop.type)) return OwePack(stop.type);
    if (stop.type == MissionsRewardType::FinalCardReward) return 0;  // that card is earned by claims, not by medals
    const CurrencyType currency = stop.type == MissionsRewardType::Coins ? CurrencyType::Coins : CurrencyType::Gems;
    return OwedRewards::Owe(currency, stop.amount, TransactionPlacement::missions);
}

void MedalTrack::GrantTrackReward(MissionsRewardType type, Place origin) {
    const int entry = std::exchange(owedEntries[type], 0);
    if (type == MissionsRewardType::FinalCardReward) {
        PlayConfettis();
        CheckSoftLock();
    } else if (IsCardPackReward(type)) {
        OpenPack(entry);
    } else {
        OwedRewards::Credit(entry, origin);
    }
}

void MedalTrack::CheckSoftLock() {
    if (RewardProgress() >= CardPackRewardGoal()) ResetProgress();
}

void MedalTrack::HideNavBarBeforeCardReward(int newMedals) const {
    if (_rewardView && RewardProgress() + newMedals >= CardPackRewardGoal()) NavigationBar::Instance()->Hide(true);
}

MedalTrack::Place MedalTrack::GetProgressMedal() const {
    return _rewardView ? _rewardView->GetProgressMedal() : nullptr;
}

void MedalTrack::PlayConfettis() const {
    if (_rewardView) _rewardView->PlayConfettis();
}

}  // namespace flumeway
