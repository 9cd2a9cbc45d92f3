// The game's phases: the main menu with the next race prepared behind it, the race, a fall and its revival, the
// finish and the pool, and the ways out.
//
// EnterMainMenu prepares a race: its track, then its world, then the intro, which places the racers, hidden. The
// start button leaves the menu and shows them; the countdown's end calls StartGame. The .cpp files are named for the
// phases.
//
// Nothing waits across a visit to the menu: whoever waits compares MainMenuSessionId. A manager that is switched off
// takes no part, and leaves tracks to whoever builds them.
#pragma once

#include "engine/async/Task.h"
#include "engine/core/Static.h"
#include "engine/core/StaticEvent.h"
#include "game/foundation/SingletonMB.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class BotController;
class CharController;
class HapticManager;
class PoolController;

enum class GameEndReason { None = 0, Failed = 1, Aborted = 2, Eliminated = 3, Finished = 4 };
ENUM_NAMES(GameEndReason, None, Failed, Aborted, Eliminated, Finished)

class GameManager : public SingletonMB<GameManager> {
    COMPONENT_TYPE(GameManager, SingletonMB<GameManager>)

public:
    // Phases. GameStarted: from the real start, or a revival, to a fall or the end of the race.
    static bool GameStarted();
    static void SetGameStarted(bool value);
    static bool IsMainMenuActive();
    static bool RaceEnteredFromMainMenu() { return *raceEnteredFromMainMenu; }  // prepared behind it, not started
    static int MainMenuSessionId();                                             // rises at each entering and leaving
    static bool IsMainMenuScreenOpened();                                       // in this visit
    bool GameInitialized = false;   // from the start button until the next race is prepared
    GameEndReason gameEndReason{};  // of the last race

    // For whoever makes music or changes the light. Numbers are the menu's session.
    inline static engine::StaticEvent<int> onMainMenuReady, onMainMenuScreenOpened;
    inline static engine::StaticEvent<> onMainMenuExited, onPlayModeMusicReady, onPlayModeMusicStop;
    static void NotifyHubEnvironmentReady();
    static void NotifyMainMenuScreenOpened();
    static void NotifyPlayModeMusicReady();
    static void NotifyPlayModeMusicStop() { onPlayModeMusicStop.Raise(); }
    static void StopGameplayAudio();

    // What its scene sets.
    engine::Ref<HapticManager> _hapticManager;
    engine::Ref<engine::SceneObject> _directionalLight;
    engine::Ref<PoolController> poolController;  // the finish pool
    bool isDevMode = false;                      // revivals are free, and no starts are reported
    engine::Event<> OnGameStarted;               // at the end of the intro
    engine::Ref<engine::SceneObject> PoolWater() const;

    // The main menu.
    void EnterMainMenu();
    void OpenMenu() { EnterMainMenu(); }
    static void BeginMainMenu();  // its state alone
    static void ExitMainMenu();
    static bool IsMainMenuTransitionFinished();
    static void IncrementGameCount();
    static void ResetGameCount();
    static bool IsNewPlayer();                                   // who never completed or left a race
    bool IsGameplayEngaged() const { return _gameplayEngaged; }  // since the start of the program
    void MarkGameplayEngaged() { _gameplayEngaged = true; }
    void SetPlayerSkin(bool isInitialization);
    void SetPlayerFloatie(bool isInitialization, bool updatePreview);
    void SetPlayerGlider(bool isInitialization);
    static const char* GetOrdinalPostfix(int num);
    void RestoreTouchInput() { EnableTouch(); }
    void EnableTouch();
    void DisableTouch();

    // The next race.
    void InitRace(bool generateLevel, bool preserveExistingLevel, bool skipContentDestroy);
    static bool CanPreserveCurrentLevelForMainMenu();
    bool ShouldPreserveLevelForMainMenu() const;
    void AllTubesAreLoaded();  // the world of the race may be loaded
    void WorldEnvironmentsReady();
    void WorldEnvironmentLoadFailed(std::string_view worldId);
    void MainMenuEnvironmentsReady();
    void SpawnObstacles(float startingPosition, bool force);
    void GenerateAndPlay();  // another track, on which the race begins by itself
    void RemoveExistingLevel() { DestroyObjects(); }

    // The start. The main menu's buttons come first; the countdown calls StartGame.
    void GameStartFromMainMenuBtn();
    void GameStartWithBoostBtn(std::string_view eventName);  // the placement of its advertisement
    void GameStartBtn();
    void StartGameIntro();
    void InitializeGameWithStartButton();
    void StartGame();
    void EnableSharkMode();
    bool hasSharkStartBoost = false;  // the race starts with the shark
    bool SharkUsed = false;

    // The end.
    float GetPlayerProgressPercent(engine::Ref<CharController> racer) const;  // of its way to the finish
    int GetGameOverPercent() const { return GameOverPercent; }                // where the player fell
    void PreGameOver();
    void GameOver();
    static bool IsRaceResultAlreadyIn();
    static bool IsReviveBlockedByFullQualifyingField();
    bool ReviveRequested();  // by watching an advertisement; false: there is none
    void DontRevive();
    void DoRevive(bool closeUi, bool countTowardReviveLimit);
    void RaceFinished(bool isRaceFinishedWithTrigger);
    void GameCompleted();  // once a race
    void EnteredPool() { GameCompleted(); }

    // The ways out.
    void GameAborted();
    void OnExitPreparation();
    void OnExitFromFailureClick();
    void InterstitialCompleteCallback();
    void TrackGameEndWithFailure();
    void OnEndlessReplayClick();
    static void ResetGameOnFreeContentReached();  // the progression begins anew, from the main menu

    // The start grid. Positions count from 1, the front; offsets are metres along the track.
    bool IsBotCountForced = false;  // the debug menu wants just so many
    int ForceBotCount = 0;
    static float GetStartGridSpacing();
    static int LargestField();  // more have no room on the slides
    int GetBotsCountForCurrentRace() const;
    int GetPlayerPositionForCurrentRace(int totalPlayersCount) const;
    float GetPlayerRaceStartOffset(int playerPosition, int totalPlayersCount) const;
    float GetTotalPlayersStartOffset() const;  // of the front row
    void AssignRacerLanes();
    void ReassignRacerLanes();
    void ClearRacerLaneSequences();
    void ApplyPlayersWideTubeFormation();

    // Bots ahead of a racer, the nearest first. The list is the same one at each call.
    const std::vector<engine::Ref<BotController>>& FindAvailableEnemies(int count, const PathFollower& follower) const;

protected:
    void OnCreate() override;
    void OnStart() override { EnterMainMenu(); }

private:
    void OnGameplayEngaged() { _gameplayEngaged = true; }
    void OnBackButtonClicked();
    engine::Task<> LoadDefaultMainMenu(engine::CancelToken life);
    void OnMainMenuLoaded();
    static void CleanInterface();  // no screen, no popup, no tabs

    void DestroyObjects();
    void ResumePreservedLevelForMainMenu();
    engine::Routine WorldEnvironmentsReadyWhenLoaded();
    void WorldEnvironmentsReadyNow();
    void BeginPreparedRace();
    engine::Routine RestartLevelCoroutine(bool comingFromHomeButton);

    engine::Task<> StartGameWhenLevelLoadedAsync(engine::CancelToken life);
    void StartCountdown();

    void OpenNewReviveScreen();
    void PlayDeathThenFailHome();
    engine::Task<> FailHome(engine::CancelToken life);
    void ShowFall();
    static void SetRubberBandingActive(bool on);
    static bool HasSmartBots();

    inline static engine::Static<bool> raceEnteredFromMainMenu;
    int GameOverPercent = 0;
    bool isCompleted = true;  // the last race; each is completed once
    bool _preserveLevelForMainMenuReturn = false;
    bool _gameplayEngaged = false;
    bool _comingFromHomeButton = false;      // the race starts as soon as its world is ready
    bool _isWaitingForLevelToStart = false;  // the start button was pressed too early
    engine::RoutineHandle readyWhenLoaded, restart;
};

}  // namespace flumeway
