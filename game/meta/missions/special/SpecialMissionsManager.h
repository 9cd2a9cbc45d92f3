// The dated event with missions of its own and a card at its end. It stores no state and has no timer: all follows from
// stored values, its record and the clock whenever somebody calls RefreshEventState.
//
// The current event is the one that the schedule names now. The session event is the one whose progress is stored: it
// follows the current one as soon as nothing that was earned in it is left to claim.
//
// SpecialMissionsManagerScreen.cpp holds the ways into its screen and out of it.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/meta/missions/IMissionsSlotHost.h"
#include "game/meta/missions/special/SpecialMissionsEventSchedule.h"
#include "game/meta/shop/menu/MainMenuDeeplink.h"

namespace flumeway {

class SpecialMissionSlots;

class SpecialMissionsManager : public SingletonMB<SpecialMissionsManager>, public IMissionsSlotHost {
    COMPONENT_TYPE(SpecialMissionsManager, SingletonMB<SpecialMissionsManager>)

public:
    static constexpr int ExecutionOrder = -9;  // as MissionsManager
    static constexpr std::string_view DeeplinkHost = "charactermissions";

    engine::Event<> OnEventStateChanged;

    static SpecialMissionsRemoteConfiguration& Config();
    void RefreshEventState();
    bool EnsureEventReady();  // the same; true where it is shown
    bool TryJoinEvent() { return EnsureEventReady(); }

    // Which event, and when.
    const std::string& CurrentEventId() const { return Schedule().eventId; }
    std::string SessionEventId() const;
    engine::DateTime GetEventUtcNow() const;
    bool IsWithinEventWindow() const;
    engine::TimeSpan GetRemainingTime() const;  // before it begins: until then
    float GetEventElapsedPercent() const;       // 0 to 100
    void InvalidateScheduleCache() { schedule.reset(); }

    // Its state.
    static bool IsUnlocked();
    bool IsEventActive() const;       // its missions take progress
    bool IsClaimOnlySession() const;  // it is over, but something is left to claim
    bool ShouldShowWidget() const { return IsEventActive() || IsClaimOnlySession(); }
    bool CanAccessSpecialMissions() const { return ShouldShowWidget(); }
    bool HasFinishedSessionEvent() const;  // with its final reward
    bool HasUnclaimedCompletedMissions() const;
    int UnclaimedCount() const;                // in the slots
    int GetMissionsCompletedForEvent() const;  // claimed or not
    void CompleteEventAfterFinalReward(const std::string& eventId);
    void EndEventAndReset();

    // Its slots: empty while it is not shown.
    const MissionSlots& ActiveMissions() const override { return activeMissions; }
    int CountdownDurationHours() const override;
    bool GemsUnlock() const override;
    int GemsUnlockPrice() const override;
    bool RefillsSlots() const override { return IsEventActive(); }
    bool HasTimeFor(engine::TimeSpan time) const override { return GetRemainingTime() > time; }
    void ChangeMission(int missionIndex) override;
    Place GetClaimAnimationTarget() const override;

    // Its screen.
    bool ShouldAutoOpenIntroScreen() const;  // once for an event, after the first cup finished in it
    void MarkIntroScreenShown();
    void OpenSpecialMissionsScreen(bool showLoadingView, Action onFinish, bool manualOpen, std::string_view source,
                                   bool skipTracking);
    void OpenFromDeeplink() { OpenSpecialMissionsScreen(false, nullptr, true, "deeplink", false); }
    static void ReturnToMainMenu();
    void ReturnHomeAfterSpecialMissionsReward();

    // The last claim of an event that is over leaves the screen, once the track's newest motion has ended.
    int BeginRewardPresentation();  // that motion's number
    void NotifyRewardPresentationFinished(int presentationVersion, bool startedMilestoneClaim);
    void QueueExitAfterRewardPresentation();

    // For cheats: they shift the event's clock for good.
    void CheatForceEventTimeExpired() { CheatSetRemainingTimeSeconds(-1); }
    void CheatSetRemainingTimeSeconds(float seconds);
    float EventTimeOffsetSeconds() const { return _eventTimeOffsetSeconds.Value(); }

protected:
    void OnCreate() override;
    void OnEnable() override { _deeplink.Listen(); }
    void OnStart() override;
    void OnDisable() override { _deeplink.StopListening(); }
    void AnnounceMedals(int medals) override;
    void PayClaim(MissionsData& mission) override;

private:
    struct CachedSchedule {
        std::string eventId;
        std::optional<SpecialMissionsWindow> window;
    };
    struct Opening {
        Action onFinish;
        bool manualOpen = false;
        std::string source;
        bool skipTracking = false;
    };

    const CachedSchedule& Schedule() const;
    SpecialMissionSlots SessionSlots() const;
    bool IsAnythingLeftToClaim() const;
    void SyncProgressToConfigEvent();
    bool ApplyClaimSessionEnd();  // false: the session goes on
    void LoadMissionsIfEmpty();
    void WatchMissions();
    void ClearActiveMissions();
    void OnMissionCompleted(MissionsData& mission);
    void ResetInOnceRaceMissionsProgress();
    static PlayerPrefsInt StartCupNumber(std::string_view eventId);
    engine::Task<> OpenScreenAsync(Opening opening);
    void FlushRewardPresentationExit();

    const PlayerPrefsString progressEventId{"SpecialMissions_ProgressEventId"};
    const PlayerPrefsString completedEventId{"SpecialMissions_CompletedEventId"};
    const PlayerPrefsString introShownEventId{"SpecialMissions_IntroShownEventId"};
    const PlayerPrefsFloat _eventTimeOffsetSeconds{"SpecialMissions_EventTimeOffsetSeconds"};
    MissionSlots activeMissions;
    mutable std::optional<CachedSchedule> schedule;
    MainMenuDeeplink _deeplink{DeeplinkHost, [this] { OpenFromDeeplink(); }};

    int _rewardPresentationVersion = 0;
    bool _rewardPresentationReady = false;
    bool _rewardPresentationStartedMilestone = false;
    bool _exitAfterRewardPresentation = false;
};

}  // namespace flumeway
