// The mode in which riders are shot into pools. It says when the mode may start, is the level's generator while it
// runs, and referees each run: aiming, the flight, the landing, and the way on to the next shot or back to the menu.
// Every run begins behind the loading cover with a level of its own.
//
// The .cpp files are named for what they hold: Run, Ways (in, on and out), Cheats.
#pragma once

#include <memory>

#include "engine/async/Task.h"
#include "engine/core/Event.h"
#include "game/foundation/SingletonMB.h"
#include "game/meta/shop/menu/MainMenuDeeplink.h"
#include "game/modes/slingshot/SlingshotEventReward.h"
#include "game/modes/slingshot/rules/SlingshotDifficultyManager.h"
#include "game/modes/slingshot/rules/SlingshotEventCooldown.h"
#include "game/modes/slingshot/rules/SlingshotFtueController.h"
#include "game/modes/slingshot/rules/SlingshotPoolRewards.h"
#include "game/modes/slingshot/rules/SlingshotRunReward.h"
#include "game/modes/slingshot/rules/SlingshotStatsManager.h"
#include "game/modes/slingshot/rules/SlingshotTrackers.h"
#include "game/modes/slingshot/run/SlingshotBotsManager.h"
#include "game/modes/slingshot/run/SlingshotController.h"
#include "game/modes/slingshot/run/SlingshotCourse.h"
#include "game/modes/slingshot/run/SlingshotTrack.h"

namespace flumeway {

class PlayerDistanceCompletionTracker;

enum class SlingshotPhase { Disabled = 0, Idle = 1, Flying = 2, Landed = 3, Aiming = 4 };
ENUM_NAMES(SlingshotPhase, Disabled, Idle, Flying, Landed, Aiming)

class SlingshotModeManager : public SingletonMB<SlingshotModeManager>,
                             public ILevelGenerator,
                             public ILevelSettingProvider,
                             public IPathFallowListener {
    COMPONENT_TYPE(SlingshotModeManager, SingletonMB<SlingshotModeManager>)

public:
    SlingshotPhase CurrentPhase = SlingshotPhase::Disabled;
    engine::Event<SlingshotPhase> OnPhaseChanged;
    static bool IsFlying();   // in this mode, between the shot and the landing
    static bool IsRunOver();  // in this mode; what it pays is settled

    // Whether it may start.
    static bool IsModeEnabled();
    static bool IsInSlingshotMode();
    static bool IsEndgameEnabled();  // there is a last pool
    bool IsEventOnCooldown() const;
    engine::TimeSpan EventCooldownRemaining() const;
    bool IsEventCompletionPending() const;  // the last pool was reached, and its progress is not wiped yet
    bool CanStartSlingshotModeAfterCup();
    bool CanReachPoolTimes(int times);  // so many pools are still ahead
    bool HasMaxedSpeedAndHeight();
    bool HasMaxedAllStarts();

    // The ways in; false: it may not.
    bool StartSlingshotMode(bool isFreshEntry);
    bool StartButtonClicked();
    bool StartSlingshotModeAfterCup();

    // Settings.
    static const SlingshotRemoteConfig& RemoteConfig();
    engine::Ref<SlingshotModeConfig> ActiveConfig() const;
    bool EnableGlideDiveForSlingshot() const;
    int CoinsMultiplier() const;
    int NumBots() const { return SlingshotBotsManager::NumBots(*ActiveConfig()); }
    float CameraRotationOffset() const { return ActiveConfig()->CameraRotationOffset; }
    float CameraTransitionDuration() const { return ActiveConfig()->CameraTransitionDuration; }

    // The player's progress.
    SlingshotStatsManager& Stats();
    SlingshotDifficultyManager& Difficulty();
    SlingshotFtueController& Ftue();
    SlingshotFsCadenceTracker& FsCadenceTracker() { return _fsCadenceTracker; }
    int CurrentLevel() { return Difficulty().CurrentDifficultyLevel(); }  // from 0
    std::string CurrentWorldId() { return Difficulty().CurrentWorldId(); }
    SlingshotObjective CurrentObjective() { return Difficulty().CurrentObjective(); }
    int TotalAttempts() { return Events().TotalNumAttempts.Value(); }
    void ApplyPendingEventReset();  // outside a run

    // This run.
    engine::Ref<SlingshotController> Launcher() const { return launcher; }  // none without a level
    float CurrentDistance() const { return run.distance; }
    int CurrentRacePosition() const { return run.position; }  // from 1; 0 without bots
    int CurrentObjectiveCompletionPercentage() const { return run.completionPercentage; }
    bool IsCurrentObjectiveReached() { return Difficulty().IsCurrentObjectiveReached; }
    bool IsNewBestDistanceJump() const { return run.isNewBestDistance; }
    int CollectedGold() const;
    float NewBestBonus() const;  // a factor; 1 without a new best
    int CurrentScore();
    int EarnedCoins();
    int TotalRewardAmount();
    SlingshotRunReward& RunReward() { return run.reward; }
    std::vector<SlingshotPoolReward> ConsumePendingPoolRewards() { return std::exchange(run.poolRewards, {}); }
    bool ConsumePendingEventInfo();

    // What the race calls.
    void StartRace();
    void OnLandedOnGround();
    void NotifyBotFinished(engine::Ref<CharController> bot);

    // What its screens call.
    void AddTicketsForRv();
    void OnNotEnoughTicketsPopupClosed();
    void OnRestarted();
    void OnHudClosed();
    void OnClosed();

    // Its level.
    void Generate() override;
    void Clear() override;
    const TubeList& Tubes() const override { return track.Tubes(); }
    const std::vector<int>& CurrentScene() const override { return noScene; }
    float SpawnedSceneLength() const override { return track.Length(); }
    engine::SceneObject& Transform() override { return Owner(); }
    engine::Ref<TubeSceneController> StartingTube() const override;
    engine::Ref<TubeSceneController> FinishTube() const override;
    const LevelSetting& GetLevelSetting() const override { return levelSetting; }
    void OnRaceStart(int) override {}
    void AddFollower(engine::Ref<PathFollower>) override {}
    void RemoveFollower(engine::Ref<PathFollower>) override {}

    // Cheats. Those that change the level start the mode.
    void ResetStatsAndProgress();
    void ResetFtue();
    void GoToLastPool();
    void IncreaseDifficulty();
    void SetDifficulty(int level);
    void MaxStats() { Stats().MaxStats(); }
    void ClearEventCooldown() { _eventCooldown.Clear(); }
    void StartEventCooldownNow();
    void SetEventCooldownRemainingSeconds(int64_t seconds);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    struct Run {
        bool TryLeave() { return !std::exchange(leaveOrRestartTriggered, true); }  // its buttons lead on only once

        bool leaveOrRestartTriggered = false;
        float distance = 0;
        int position = 0;
        int completionPercentage = 0;
        bool isNewBestDistance = false;
        bool isEventInfoPending = false;
        bool isEndOfEventPopupRequested = false;
        SlingshotFinalPoolRewardType finalPoolRewardType = SlingshotFinalPoolRewardType::None;
        std::string finalPoolRewardSkinId;
        std::vector<SlingshotPoolReward> poolRewards;
        std::optional<int> gold;  // that it pays: what is caught after its end counts no more
        SlingshotRunReward reward;
        engine::Ref<PlayerDistanceCompletionTracker> tracker;  // from the shot on
    };

    SlingshotEventsTracker& Events();
    bool IsLastReachablePool();

    void InitializeSlingshot();
    void SetupSlingShot();
    void SetupAreaIndicator();
    void RefreshSlingshotView();
    void OnHeightUpdated(bool isMilestone);
    void SwitchToPhase(SlingshotPhase phase);
    void RefreshInput();

    void OnSlingshotAimStarted() { SwitchToPhase(SlingshotPhase::Aiming); }
    void OnSlingshotReleaseFail(SlingshotController::FailReason reason);
    void OnSlingshotReleased(engine::Vector3 velocity, bool isCritical);
    void UpdateDistance();
    void StartTracker(engine::Ref<PlayerDistanceCompletionTracker> tracker);
    void StopVerticalTracker();
    void OnEnteredPool();
    void GrantLastPool();
    engine::Routine CompleteWhenBotsFinished();
    void OnGameFinished();
    void KeepRecords();

    engine::Task<> OpenSlingshotHudAsync();
    engine::Task<> ShowInGameScreenAsync(bool isCritical);
    engine::Task<> OfferTicketsAsync();
    engine::Task<> LeaveThroughEndOfEventPopup();
    void EnterBehindCover();
    void TickStartWatchdog();
    void Leave();
    static void LeaveToMainMenu();

    // What its scene sets.
    engine::Ref<SlingshotController> _slingshotInstance;
    engine::Ref<LevelElementsRepository> _elementsRepository;
    engine::Ref<SlingshotModeConfig> _config;
    engine::Ref<SlingshotModeConfig> _slingshotNewCurrencyConfig;
    engine::Ref<MovingObstacleBlades> _obstacleBladePrefab;
    engine::Ref<engine::SceneObject> _slingshotAreaIndicatorInstance;

    // Kept from their first use on.
    std::optional<SlingshotStatsManager> _slingshotStatsManager;
    std::optional<SlingshotDifficultyManager> _slingshotDifficultyManager;
    std::optional<SlingshotEventsTracker> _eventsTracker;
    std::optional<SlingshotFtueController> _ftue;
    SlingshotFsCadenceTracker _fsCadenceTracker;
    SlingshotEventCooldown _eventCooldown;
    MainMenuDeeplink _deeplink{"slingshot", [this] { StartSlingshotMode(true); }};

    // Made anew with each level.
    SlingshotTrack track;
    engine::Ref<SlingshotController> launcher;
    engine::Ref<engine::SceneObject> areaIndicator;
    std::optional<SlingshotBotsManager> bots;
    std::optional<SlingshotCollectablesManager> collectables;
    std::optional<SlingshotObstaclesManager> obstacles;
    const LevelSetting levelSetting;
    const std::vector<int> noScene;

    Run run;
    engine::RoutineHandle completing;
    std::optional<double> _startWatchdogArmedAt;  // real seconds
};

}  // namespace flumeway
