// What the event pays: two packs along its track of medals, and its final reward for so many claimed missions. Both
// counts are stored under the session event's id. The event ends only when that reward has been handed over.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/missions/MedalTrack.h"

namespace flumeway {

class SpecialMissionsRewardManager : public SingletonMB<SpecialMissionsRewardManager>, public MedalTrack {
    COMPONENT_TYPE(SpecialMissionsRewardManager, SingletonMB<SpecialMissionsRewardManager>)

public:
    static constexpr float FinalRewardClaimDelaySeconds = 0.6f;
    static constexpr float FinalRewardWaitTimeoutSeconds = 60;  // for other rewards' shows

    engine::Event<int> OnCompletedMissionsChanged;
    engine::Event<> OnFinalRewardClaimed;

    static std::string CurrentEventId();  // the session's; "default" for a blank one
    static std::string KeyOf(std::string_view eventId, std::string_view name);
    void ResetForNewEvent();
    void RefreshView();

    // Medals.
    int RewardProgress() const override { return Progress().Value(); }
    int GetTotalAmount() const override { return MissionsRequired(); }
    Stops GetStops() const override;
    void ResetProgress() override;
    void BeginTrackRewardClaim(MissionsRewardType type, int amount) override;
    void GrantTrackReward(MissionsRewardType type, Place origin) override;
    bool HasActiveTrackRewardClaims() const { return _activeTrackRewardClaims > 0; }

    // Claims, and the final reward.
    static int MissionsRequired();  // at least 1
    int CompletedMissions() const { return Completed().Value(); }
    void AddCompletedMission();
    bool IsFinalRewardClaimed() const { return IsFinalRewardClaimedForEvent(CurrentEventId()); }
    static bool IsFinalRewardClaimedForEvent(std::string_view eventId);
    bool CanClaimFinalReward() const { return !IsFinalRewardClaimed() && CompletedMissions() >= MissionsRequired(); }
    void RequestGrantFinalRewardWhenReady();  // where it can be claimed, after a mission of the event
    bool IsFinalRewardFlowPending() const { return grantRoutine.IsRunning(); }

protected:
    void OnStart() override;
    void StoreProgress(int medals) override { Progress().SetValue(medals); }
    int OwePack(MissionsRewardType type) const override;
    void OpenPack(int entry) override;

private:
    static PlayerPrefsInt Progress() { return {KeyOf(CurrentEventId(), "Progress")}; }
    static PlayerPrefsInt Completed() { return {KeyOf(CurrentEventId(), "CompletedMissions")}; }
    static PlayerPrefsBool FinalRewardClaimed(std::string_view eventId) {
        return {KeyOf(eventId, "FinalRewardClaimed")};
    }
    void OnCardPackSequenceComplete();
    engine::Routine GrantFinalRewardWhenReadyRoutine();
    void GrantFinalReward();
    void AskForTurn();

    int _activeTrackRewardClaims = 0;
    engine::RoutineHandle grantRoutine;
};

}  // namespace flumeway
