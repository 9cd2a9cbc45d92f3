// The game's phases, from the main menu to the end of a race.
//
// A race: the intro places the racers, hidden, behind the menu; the start button shows them; after the countdown the race
// starts. A fall pauses it for a revival; the finish settles its result, the pool ends it.
#pragma once

#include "engine/core/StaticEvent.h"
#include "game/foundation/SingletonMB.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class BotController;
class CharController;
class HapticManager;
class PoolController;

class GameManager : public SingletonMB<GameManager> {
    COMPONENT_TYPE(GameManager, SingletonMB<GameManager>)

public:
    static bool GameStarted();  // from the real start, or a revival, to the end of the race
    static void SetGameStarted(bool value);
    static bool IsMainMenuActive();
    static void BeginMainMenu();
    static void ExitMainMenu();
    static int MainMenuSessionId();  // rises at each entering and leaving; what waits for a visit compares it
    bool GameInitialized = false;    // from the start button to the next main menu

    // For whoever makes music or changes the light. Numbers are the menu's session.
    inline static engine::StaticEvent<int> onMainMenuReady, onMainMenuScreenOpened;
    inline static engine::StaticEvent<> onMainMenuExited, onPlayModeMusicReady, onPlayModeMusicStop;
    static void NotifyHubEnvironmentReady();
    static void NotifyMainMenuScreenOpened();
    static void NotifyPlayModeMusicReady();
    static void NotifyPlayModeMusicStop() { onPlayModeMusicStop.Raise(); }
    static void StopGameplayAudio();

    engine::Ref<HapticManager> _hapticManager;
    engine::Ref<PoolController> poolController;  // the finish pool
    engine::Ref<engine::SceneObject> PoolWater() const;
    float GetPlayerProgressPercent(engine::Ref<CharController> racer) const;  // of its way to the finish

    // The start.
    void AllTubesAreLoaded();  // the world of the race may be loaded
    void StartGameIntro();
    void InitializeGameWithStartButton();
    void StartGame();

    // The end.
    void PreGameOver();
    void GameOver();
    void DoRevive();
    void RaceFinished(bool isRaceFinishedWithTrigger);
    void EnteredPool() { GameCompleted(); }
    void GameCompleted();  // once a race
    void DisableTouch();
    void EnableTouch();

    void RemoveExistingLevel();
    void OpenMenu();
    void GenerateAndPlay();
    void SpawnObstacles(float startOffset, bool force);
    void SetPlayerSkin(bool isInitialization);
    void SetPlayerFloatie(bool isInitialization, bool updatePreview);
    void SetPlayerGlider(bool isInitialization);

    // The start grid. Positions count from 1, the front; offsets are metres along the track.
    bool IsBotCountForced = false;  // the debug menu wants just so many
    int ForceBotCount = 0;
    static float GetStartGridSpacing();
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

private:
    bool isCompleted = true;  // the last race; each is completed once
};

}  // namespace flumeway
