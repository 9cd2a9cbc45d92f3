#include "game/meta/missions/IMissionsSlotHost.h"

#include "game/foundation/data/RealDateTime.h"
#include "game/meta/missions/views/MissionsView.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

IMissionsSlotHost::Place IMissionsSlotHost::GetClaimOverlayLayer() const {
    return UIManager::Instance()->OverlayLayer();
}

Mission IMissionsSlotHost::MissionAt(int missionIndex) const {
    return size_t(missionIndex) < ActiveMissions().size() ? ActiveMissions()[size_t(missionIndex)] : nullptr;
}

void IMissionsSlotHost::ClaimMission(Mission mission, int missionIndex, Ref<MissionsView> view, Action onComplete) {
    if (!mission || !mission->IsComplete() || !busy.insert(mission->Id()).second) {
        if (onComplete) onComplete();
        return;
    }
    AnnounceMedals(mission->GetRewardAmount());
    const Action landed = [=, host = Ref(this)] {
        if (!host) return;
        host->busy.erase(mission->Id());
        host->PayClaim(*mission);
        mission->BeginSlotCooldown();
        if (!host->UsesSlotCooldown()) host->FinishCooldown(mission, missionIndex);
        else if (view) view->StartTimer();
        if (onComplete) onComplete();
    };
    if (view && UsesMedalClaimAnimation()) view->Play(mission->GetRewardAmount(), landed);
    else landed();
}

TimeSpan IMissionsSlotHost::CooldownLeft(MissionsData& mission) const {
    if (!mission.TryGetCooldownStart()) mission.BeginSlotCooldown();
    return TimeSpan::FromHours(CountdownDurationHours()) - (RealDateTime::LocalNow() - mission.LastSavedTime.Value());
}

bool IMissionsSlotHost::TryBeginUnlock(const MissionsData& mission) {
    return UsesSlotCooldown() && RefillsSlots() && mission.IsClaimed() && busy.insert(mission.Id()).second;
}

// Stored with the price: the new mission comes a moment later, and the game may end in between.
void IMissionsSlotHost::SkipCooldown(MissionsData& mission) const {
    mission.LastSavedTime.SetValue(RealDateTime::LocalNow() - TimeSpan::FromHours(CountdownDurationHours()));
}

void IMissionsSlotHost::UnlockWithGems(const Mission& mission, const Action& onPaid) {
    const Ref<CurrencyManager> currencies = CurrencyManager::Instance();
    const int cost = GemsUnlockCost(*mission);
    if (!GemsUnlock() || !currencies->IsEnoughBalance(CurrencyType::Gems, cost) || !TryBeginUnlock(*mission)) return;
    currencies->RemoveBalance(CurrencyType::Gems, cost, TransactionPlacement::missions);
    SkipCooldown(*mission);
    onPaid();
    AnalyticsController::TrackMissionsUnlock(mission->GetMissionsDifficulty(), cost);
}

void IMissionsSlotHost::UnlockWithVideo(const Mission& mission, Action onPaid) {
    if (!TryBeginUnlock(*mission)) return;
    const auto watched = [=, host = Ref(this)](bool success) {
        if (!host) return;
        if (!success) return void(host->busy.erase(mission->Id()));
        host->SkipCooldown(*mission);
        onPaid();
    };
    if (!AdsController::Instance()->ShowRewarded(watched, AnalyticsController::UnlockMission)) watched(false);
}

void IMissionsSlotHost::FinishCooldown(const Mission& mission, int missionIndex) {
    busy.erase(mission->Id());
    if (!RefillsSlots() || MissionAt(missionIndex) != mission) return;
    mission->ClearSlotCooldown();
    ChangeMission(missionIndex);
}

}  // namespace flumeway
