#include "game/meta/missions/MissionsManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/missions/MissionsRewardManager.h"
#include "game/race/flow/EventBus.h"
#include "game/ui/navigation/NavigationBar.h"

namespace flumeway {

using namespace engine;

class MissionsScreen;

FIELDS(MissionsManager, missionsConfiguration)

bool MissionsManager::IsEnabled() { return FeatureManager::IsOn(&FeatureConfiguration::Missions); }
MissionsRemoteConfiguration& MissionsManager::Config() { return FeatureManager::Configuration().Missions.Config(); }
Ref<MissionsConfiguration> MissionsManager::Configuration() {
    return Registered() ? Registered()->missionsConfiguration : nullptr;
}

int MissionsManager::CountdownDurationHours() const { return Config().CountDownDuration; }
bool MissionsManager::GemsUnlock() const { return Config().GemsUnlock; }
int MissionsManager::GemsUnlockPrice() const { return Config().GemsUnlockPrice; }
IMissionsSlotHost::Place MissionsManager::GetClaimAnimationTarget() const {
    return MissionsRewardManager::Instance()->GetProgressMedal();
}

void MissionsManager::OnCreate() {
    SingletonMB::OnCreate();
    if (!IsDuplicateInstance() && !missionsConfiguration)
        Log::Error("No MissionsConfiguration assigned to MissionsManager.");
}

void MissionsManager::OnStart() {
    for (auto* const event : {&EventBus::OnMainMenu, &EventBus::OnNextLevel, &EventBus::OnRaceStart}) {
        event->Add(this, &MissionsManager::TryLoadMissionsIfUnlocked);
        event->Add(this, &MissionsManager::ResetInOnceRaceMissionsProgress);
    }
    TryLoadMissionsIfUnlocked();
}

void MissionsManager::TryLoadMissionsIfUnlocked() {
    if (IsEnabled() && !std::exchange(_missionsLoaded, true)) LoadMissions();
}

void MissionsManager::LoadMissions() {
    missionsConfiguration->InitializeConfiguration();
    activeMissions.assign(Min(size_t(ActiveMissionsCount), missionsConfiguration->_missionsSettings.size()), nullptr);
    for (int slot = 0; slot < int(activeMissions.size()); ++slot) PutIntoSlot(slot, GetMission(slot, ""));
    ReplaceImpossible();
    OnInitialized.Raise();
    ResetInOnceRaceMissionsProgress();
    for (const Mission& mission : activeMissions)
        if (mission && mission->IsComplete()) CheckNavBarNotification(*mission);
}

void MissionsManager::ReplaceImpossible() {
    for (int slot = 0; slot < Min(ActiveMissionsCount, int(activeMissions.size())); ++slot)
        if (const Mission mission = MissionAt(slot); mission && mission->IsActive() && !mission->IsSolvable())
            PutIntoSlot(slot, GetSolvableMission(slot));
}

void MissionsManager::PutIntoSlot(int slot, Mission mission) {
    if (const Mission old = MissionAt(slot))
        old->OnMissionComplete.Remove(this, &MissionsManager::CheckNavBarNotification);
    if (mission) mission->OnMissionComplete.Add(this, &MissionsManager::CheckNavBarNotification);
    activeMissions[size_t(slot)] = std::move(mission);
}

Mission MissionsManager::GetMission(int difficulty, std::string_view excluded) const {
    const MissionsSettings* const settings =
        missionsConfiguration->GetSelectedMission(MissionsDifficulty(difficulty), excluded);
    if (!settings) return nullptr;
    const Mission mission = std::make_shared<MissionsData>(*settings);
    mission->Select(true);
    mission->Activate();
    return mission;
}

Mission MissionsManager::GetSolvableMission(int slot) {
    const Mission old = MissionAt(slot);
    if (old) old->Select(false);
    missionsConfiguration->LoadActiveMissions();
    Mission mission = GetMission(slot, old ? old->Id() : "");
    for (size_t attempts = missionsConfiguration->_missionsSettings.size(); mission && !mission->IsSolvable();
         --attempts) {
        mission->Select(false);
        if (attempts <= 1) {
            Log::Error("Cannot find a solvable mission after max attempts.");
            return nullptr;
        }
        mission->Archive();
        missionsConfiguration->AddArchivedMission(mission->Id());
        mission = GetMission(slot, mission->Id());
    }
    return mission;
}

void MissionsManager::ChangeMission(int missionIndex) {
    const Mission old = MissionAt(missionIndex);
    if (!old) return;
    if (!old->Settings.IsRepeated()) missionsConfiguration->AddArchivedMission(old->Id());
    PutIntoSlot(missionIndex, GetSolvableMission(missionIndex));
    OnMissionChanged.Raise(missionIndex);
}

void MissionsManager::AnnounceMedals(int medals) {
    MissionsRewardManager::Instance()->HideNavBarBeforeCardReward(medals);
}

void MissionsManager::PayClaim(MissionsData& mission) {
    MissionsRewardManager::Instance()->AddProgress(mission.GetRewardAmount());
    mission.Close();
    CheckNavBarNotification(mission);
}

void MissionsManager::CheckNavBarNotification(MissionsData&) {
    const bool isAnyComplete =
        std::ranges::any_of(activeMissions, [](const Mission& mission) { return mission && mission->IsComplete(); });
    if (const Ref<NavigationBar> bar = NavigationBar::Registered())
        bar->SetNotificationActive<MissionsScreen>(isAnyComplete);
}

void MissionsManager::ResetInOnceRaceMissionsProgress() {
    for (const Mission& mission : activeMissions)
        if (mission) mission->ResetIfInOneRace();
}

void MissionsManager::ResetProgress() {
    for (int slot = 0; slot < int(activeMissions.size()); ++slot)
        if (const Mission mission = MissionAt(slot)) FinishCooldown(mission, slot);
    activeMissions.clear();
    _missionsLoaded = false;
    TryLoadMissionsIfUnlocked();
}

}  // namespace flumeway
