#include "game/meta/missions/special/SpecialMissionsManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/missions/MissionsManager.h"
#include "game/meta/missions/special/SpecialMissionSlots.h"
#include "game/meta/missions/special/SpecialMissionsRewardManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardResolver.h"
#include "game/race/flow/EventBus.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(SpecialMissionsManager)

SpecialMissionsRemoteConfiguration& SpecialMissionsManager::Config() {
    return FeatureManager::Configuration().SpecialMissions.Config();
}
int SpecialMissionsManager::CountdownDurationHours() const { return Config().CountDownDuration; }
bool SpecialMissionsManager::GemsUnlock() const { return Config().GemsUnlock; }
int SpecialMissionsManager::GemsUnlockPrice() const { return Config().GemsUnlockPrice; }

void SpecialMissionsManager::OnCreate() {
    SingletonMB::OnCreate();
    if (!IsDuplicateInstance()) _deeplink.HandleLaunchLink();
}

void SpecialMissionsManager::OnStart() {
    for (auto* const event : {&EventBus::OnMainMenu, &EventBus::OnNextLevel, &EventBus::OnRaceStart})
        event->Add(this, &SpecialMissionsManager::ResetInOnceRaceMissionsProgress);
    SyncProgressToConfigEvent();
    if (ShouldShowWidget()) LoadMissionsIfEmpty();  // the menu notes in which cup it began, after owed ones
}

// Time.

DateTime SpecialMissionsManager::GetEventUtcNow() const {
    return DateTime::UtcNow() + TimeSpan::FromSeconds(double(EventTimeOffsetSeconds()));
}

const SpecialMissionsManager::CachedSchedule& SpecialMissionsManager::Schedule() const {
    if (schedule) return *schedule;
    const DateTime now = GetEventUtcNow();
    schedule = CachedSchedule{SpecialMissionsEventSchedule::GetEventId(Config(), now),
                              SpecialMissionsEventSchedule::TryGetSchedule(Config(), now)};
    return *schedule;
}

bool SpecialMissionsManager::IsWithinEventWindow() const {
    return Schedule().window && Schedule().window->Contains(GetEventUtcNow());
}

TimeSpan SpecialMissionsManager::GetRemainingTime() const {
    const std::optional<SpecialMissionsWindow>& window = Schedule().window;
    const DateTime now = GetEventUtcNow();
    if (!window || now >= window->end) return {};
    return (now < window->start ? window->start : window->end) - now;
}

float SpecialMissionsManager::GetEventElapsedPercent() const {
    const std::optional<SpecialMissionsWindow>& window = Schedule().window;
    const DateTime now = GetEventUtcNow();
    if (!window || now <= window->start) return 0;
    return now >= window->end
               ? 100
               : float(100 * (now - window->start).TotalSeconds() / (window->end - window->start).TotalSeconds());
}

void SpecialMissionsManager::CheatSetRemainingTimeSeconds(float seconds) {
    if (!Schedule().window) return;
    _eventTimeOffsetSeconds.SetValue(float((Schedule().window->end - DateTime::UtcNow()).TotalSeconds()) - seconds);
    RefreshEventState();
}

// State.

std::string SpecialMissionsManager::SessionEventId() const {
    std::string saved = progressEventId.Value();
    return PlainText::IsBlank(saved) ? CurrentEventId() : saved;
}

bool SpecialMissionsManager::IsUnlocked() { return FeatureManager::CurrentLevel() >= Config().UnlockLevel; }

bool SpecialMissionsManager::HasFinishedSessionEvent() const {
    const std::string id = SessionEventId();
    return !PlainText::IsBlank(id) &&
           (completedEventId.Value() == id || SpecialMissionsRewardManager::IsFinalRewardClaimedForEvent(id));
}

bool SpecialMissionsManager::IsEventActive() const {
    return IsUnlocked() && IsWithinEventWindow() && SessionEventId() == CurrentEventId() && !HasFinishedSessionEvent();
}

bool SpecialMissionsManager::IsClaimOnlySession() const {
    return IsUnlocked() && !IsEventActive() && !HasFinishedSessionEvent() && HasUnclaimedCompletedMissions();
}

int SpecialMissionsManager::UnclaimedCount() const {
    return int(
        std::ranges::count_if(activeMissions, [](const Mission& mission) { return mission && mission->IsComplete(); }));
}

bool SpecialMissionsManager::HasUnclaimedCompletedMissions() const {
    return UnclaimedCount() > 0 || SessionSlots().HasUnclaimedCompletedMissions();
}

int SpecialMissionsManager::GetMissionsCompletedForEvent() const {
    return SpecialMissionsRewardManager::Instance()->CompletedMissions() + UnclaimedCount();
}

// Missions that were still open at the final reward cannot be claimed any more, and must not hold up all later events.
bool SpecialMissionsManager::IsAnythingLeftToClaim() const {
    return !HasFinishedSessionEvent() &&
           (HasUnclaimedCompletedMissions() || SpecialMissionsRewardManager::Instance()->CanClaimFinalReward());
}

PlayerPrefsInt SpecialMissionsManager::StartCupNumber(std::string_view eventId) {
    return {Format("SpecialMissions_{0}_StartCupNumber", eventId)};
}

void SpecialMissionsManager::RefreshEventState() {
    InvalidateScheduleCache();
    if (IsUnlocked()) SyncProgressToConfigEvent();
    const std::string id = SessionEventId();
    if (IsEventActive() && !PlainText::IsBlank(id) && !StartCupNumber(id).HasValue())
        StartCupNumber(id).SetValue(CupManager::Instance()->CurrentCupNumber());
    if (ShouldShowWidget()) LoadMissionsIfEmpty();
    else ClearActiveMissions();
    OnEventStateChanged.Raise();
}

bool SpecialMissionsManager::EnsureEventReady() {
    RefreshEventState();
    return ShouldShowWidget();
}

void SpecialMissionsManager::SyncProgressToConfigEvent() {
    const std::string current = CurrentEventId(), saved = progressEventId.Value();
    if (PlainText::IsBlank(current) || saved == current) return;
    if (PlainText::IsBlank(saved)) return progressEventId.SetValue(current);
    if (IsAnythingLeftToClaim()) return;
    SpecialMissionsRewardResolver::ApplyRandomEpicExclusionFromPreviousEvent(saved);
    ClearActiveMissions();
    progressEventId.SetValue(current);
    // A clock that was set back leads to an event that has run already: it is neither paid again nor forgotten.
    if (!StartCupNumber(current).HasValue()) {
        SessionSlots().Forget();
        SpecialMissionsRewardManager::Instance()->ResetForNewEvent();
    }
    SpecialMissionsRewardManager::Instance()->RefreshView();
}

bool SpecialMissionsManager::ApplyClaimSessionEnd() {
    if (IsAnythingLeftToClaim() || (IsWithinEventWindow() && SessionEventId() == CurrentEventId())) return false;
    RefreshEventState();
    return true;
}

void SpecialMissionsManager::CompleteEventAfterFinalReward(const std::string& eventId) {
    if (!PlainText::IsBlank(eventId)) completedEventId.SetValue(eventId);
    EndEventAndReset();
}

void SpecialMissionsManager::EndEventAndReset() {
    ClearActiveMissions();
    OnEventStateChanged.Raise();
}

bool SpecialMissionsManager::ShouldAutoOpenIntroScreen() const {
    const std::string id = SessionEventId();
    const bool hasFinishedCupSinceEventStart =
        StartCupNumber(id).HasValue() && StartCupNumber(id).Value() < CupManager::Instance()->CurrentCupNumber();
    return IsEventActive() && hasFinishedCupSinceEventStart && introShownEventId.Value() != id;
}

void SpecialMissionsManager::MarkIntroScreenShown() {
    if (!PlainText::IsBlank(SessionEventId())) introShownEventId.SetValue(SessionEventId());
}

// Slots.

SpecialMissionSlots SpecialMissionsManager::SessionSlots() const {
    return {*MissionsManager::Configuration(), SessionEventId()};
}

void SpecialMissionsManager::LoadMissionsIfEmpty() {
    if (!activeMissions.empty()) return;
    activeMissions = SessionSlots().Load();
    WatchMissions();
    OnInitialized.Raise();
    ResetInOnceRaceMissionsProgress();
}

void SpecialMissionsManager::WatchMissions() {
    for (const Mission& mission : activeMissions) {
        if (!mission) continue;
        mission->OnMissionComplete.Remove(this, &SpecialMissionsManager::OnMissionCompleted);
        mission->OnMissionComplete.Add(this, &SpecialMissionsManager::OnMissionCompleted);
    }
}

void SpecialMissionsManager::ClearActiveMissions() {
    for (const Mission& mission : std::exchange(activeMissions, {}))
        if (mission) mission->OnMissionComplete.Remove(this, &SpecialMissionsManager::OnMissionCompleted);
}

void SpecialMissionsManager::ChangeMission(int missionIndex) {
    if (!MissionAt(missionIndex)) return;
    SessionSlots().Change(activeMissions, missionIndex);
    WatchMissions();
    OnMissionChanged.Raise(missionIndex);
}

void SpecialMissionsManager::OnMissionCompleted(MissionsData& mission) {
    AnalyticsController::TrackSpecialMissionComplete(mission);
    OnEventStateChanged.Raise();
}

void SpecialMissionsManager::ResetInOnceRaceMissionsProgress() {
    if (!IsEventActive()) return;
    for (const Mission& mission : activeMissions)
        if (mission) mission->ResetIfInOneRace();
}

IMissionsSlotHost::Place SpecialMissionsManager::GetClaimAnimationTarget() const {
    return SpecialMissionsRewardManager::Instance()->GetProgressMedal();
}

void SpecialMissionsManager::AnnounceMedals(int medals) {
    SpecialMissionsRewardManager::Instance()->HideNavBarBeforeCardReward(medals);
}

void SpecialMissionsManager::PayClaim(MissionsData& mission) {
    const Ref<SpecialMissionsRewardManager> rewards = SpecialMissionsRewardManager::Instance();
    rewards->AddProgress(mission.GetRewardAmount());
    mission.Close();
    rewards->AddCompletedMission();
    AnalyticsController::TrackSpecialMissionClaimed(mission);
    OnEventStateChanged.Raise();
    if (rewards->CanClaimFinalReward()) rewards->RequestGrantFinalRewardWhenReady();
    else QueueExitAfterRewardPresentation();
}

}  // namespace flumeway
