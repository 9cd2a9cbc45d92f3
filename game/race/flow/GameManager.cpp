/*
 * Takes a race from the menu to its result by calling the other managers in a fixed order.
 * StartGameIntro sets up the riders and hides them, InitializeGameWithStartButton shows them, and
 * StartGame starts the clock and gives control. PreGameOver and GameOver halt the player's run,
 * which DoRevive takes up again, while RaceFinished and GameCompleted close the race. The started
 * and menu flags are kept outside the instance; isCompleted lets the end be told once for each
 * StartGame.
 */
#include "game/race/flow/GameManager.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/RemoteConfigsManager.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/presentation/AudioLibrary.h"
#include "game/presentation/AudioManager.h"
#include "game/presentation/CameraController.h"
#include "game/presentation/HapticManager.h"
#include "game/race/flow/BotManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/ObstacleTrampManager.h"
#include "game/race/flow/RaceManager.h"
#include "game/race/flow/RubberBandingManager.h"
#include "game/race/flow/ScoreManager.h"
#include "game/race/flow/SmartBotRubberBanding.h"
#include "game/race/riders/BotCharController.h"
#include "game/race/riders/BotController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/TouchManager.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"

namespace flumeway {

using namespace engine;

FIELDS(GameManager, _hapticManager, poolController)

namespace {

Static<bool> gameStarted, isMainMenuActive;
// Goes up both when the menu begins and when it is left, so an id remembered from one visit no
// longer matches afterwards: the first visit has 1, leaving makes it 2, the next visit has 3.
Static<int> mainMenuSessionId;

bool HasSmartBots() { return FeatureManager::HasConfiguration() && FeatureManager::Configuration().SmartBots; }
bool IsNormalMode() { return LevelManager::Registered() && LevelManager::Registered()->Mode == LevelMode::Normal; }

// Just one of the two systems is switched, chosen by the configuration at the time of the call. If
// that one is not registered, nothing happens and the other is not tried.
void SetRubberBandingActive(bool on) {
    if (HasSmartBots()) {
        const Ref<SmartBotRubberBanding> smart = SmartBotRubberBanding::Registered();
        if (smart) on ? smart->Activate() : smart->Deactivate();
    } else if (const Ref<RubberBandingManager> plain = RubberBandingManager::Registered()) {
        on ? plain->StartRace() : plain->StopRace();
    }
}

}  // namespace

bool GameManager::GameStarted() { return *gameStarted; }
void GameManager::SetGameStarted(bool value) { gameStarted = value; }
bool GameManager::IsMainMenuActive() { return *isMainMenuActive; }
int GameManager::MainMenuSessionId() { return *mainMenuSessionId; }

void GameManager::BeginMainMenu() {
    ++*mainMenuSessionId;
    isMainMenuActive = true;
}
void GameManager::ExitMainMenu() {
    // Clearing the flag in the test makes a second call do nothing, so the id and the event move
    // once per visit.
    if (!std::exchange(*isMainMenuActive, false)) return;
    ++*mainMenuSessionId;
    onMainMenuExited.Raise();
}
void GameManager::NotifyHubEnvironmentReady() {
    EventBus::OnEnvironmentLoad.Raise();
    // Handlers of OnEnvironmentLoad have already run here and may have left the menu or started
    // the game, so the state is read after the event.
    if (IsMainMenuActive() && !GameStarted()) onMainMenuReady.Raise(MainMenuSessionId());
}
void GameManager::NotifyMainMenuScreenOpened() {
    if (IsMainMenuActive() && !GameStarted()) onMainMenuScreenOpened.Raise(MainMenuSessionId());
}
void GameManager::NotifyPlayModeMusicReady() {
    if (!IsMainMenuActive() && IsNormalMode()) onPlayModeMusicReady.Raise();
}
void GameManager::StopGameplayAudio() {
    const Ref<AudioManager> audio = AudioManager::Registered();
    // Before the audio manager is initialized the request goes out as an event instead.
    if (audio && audio->IsInitialized()) audio->StopGameplayAudio();
    else EventBus::OnGameplayAudioStop.Raise();
}

Ref<SceneObject> GameManager::PoolWater() const { return poolController ? poolController->PoolWater : nullptr; }

float GameManager::GetPlayerProgressPercent(Ref<CharController> racer) const {
    if (!racer) return 0;
    // A finished racer counts as 100 whatever distance was measured.
    if (const Ref<RaceManager> race = RaceManager::Registered(); race && race->HasFinished(racer)) return 100;
    const float length = racer->pathFollower->SequenceTotalLength();
    // Passing 150 of 600 gives 25. A track of almost no length gives 0 rather than a huge
    // quotient, and the result is not capped at 100.
    return length > 0.01f ? racer->pathFollower->FollowerDistancePassed / length * 100 : 0;
}

// The start.

void GameManager::StartGameIntro() {
    const int botsCount = GetBotsCountForCurrentRace();
    const Ref<BotManager> bots = BotManager::Instance();
    const Ref<PlayerController> player = PlayerController::Instance();
    const Ref<LevelManager> level = LevelManager::Instance();
    const Ref<RaceManager> race = RaceManager::Instance();
    // The bots must be spawned before InitializeBots and StartBots, which walk the list that this
    // fills.
    bots->SpawnBots(botsCount);
    player->InitPlayer();
    if (const Ref<CameraController> camera = CameraController::Instance()) camera->InitCamera();
    // The grid has one place more than there are bots, for the player. The offset that follows
    // from the place is also the point from which the bots are spaced.
    const int playerPosition = GetPlayerPositionForCurrentRace(botsCount + 1);
    const float playerOffset = GetPlayerRaceStartOffset(playerPosition, botsCount + 1);
    bots->InitializeBots(playerPosition, playerOffset);
    player->StartPlayer(playerOffset);
    bots->StartBots();
    AssignRacerLanes();
    level->LevelGenerator->OnRaceStart(race->raceNumber);
    CharsIteractionManager::Instance()->StartChecking();
    // The riders were started only to take their places; following is stopped for the player here
    // and for the bots below, so that they wait.
    player->characterController->pathFollower->StopFollow();
    race->Initialize();
    for (const Ref<BotController>& bot : bots->Bots) bot->characterController->pathFollower->StopFollow();
    if (HasSmartBots()) SetRubberBandingActive(false);
    if (FeatureManager::Configuration().WideTube && IsNormalMode()) ApplyPlayersWideTubeFormation();
    // Everybody is hidden and without control until the start button, which shows them but still
    // gives no control.
    bots->ActivateBots(false, false);
    player->characterController->Owner().SetActive(false);
    player->DisableControl();
    // Handlers run at once, so this comes last, when the riders, lanes and race are set up.
    EventBus::OnReadyToRace.Raise();
}

void GameManager::InitializeGameWithStartButton() {
    const Ref<CameraController> camera = CameraController::Instance();
    CharController& rider = *PlayerController::Instance()->characterController;
    const bool isSlingshot = LevelManager::Instance()->IsSlingshotMode();
    if (camera) camera->SetCameraActive(true);
    rider.Owner().SetActive(true);
    // In slingshot mode the rider is not put into a tube, and the camera is not started below.
    if (!isSlingshot) rider.ForceEnterTubeBelow();
    PlayerController::Instance()->SetTransports();
    EventBus::OnStartButton.Raise();
    if (!isSlingshot && camera) camera->StartCamera();
    BotManager::Instance()->ActivateBots(true, false);
    GameInitialized = true;
}

void GameManager::StartGame() {
    const Ref<PlayerController> player = PlayerController::Instance();
    const Ref<BotManager> bots = BotManager::Instance();
    CharController& rider = *player->characterController;
    RaceDeterminism::StartRaceClock();
    SetGameStarted(true);
    // Without this GameCompleted would return at once in every race after the first.
    isCompleted = false;
    if (const Ref<ScoreManager> scores = ScoreManager::Instance(); scores && IsNormalMode()) scores->RaceTiming.Begin();
    rider.RaceStarted();
    rider.SetCurrentRotation(0);
    rider.SnapControlRoll(0);
    // This also takes control away from the bots, so it has to come before the loop that gives it
    // to them.
    bots->ActivateBots(true, false);
    for (const Ref<BotController>& bot : bots->Bots) {
        bot->characterController->RaceStarted();
        if (HasSmartBots()) bot->ActivateBotBehavior();
        else bot->EnableControl();
    }
    const Ref<RemoteConfigsManager> remote = RemoteConfigsManager::Instance();
    const Ref<CameraController> camera = CameraController::Instance();
    if (camera && remote && remote->GetCameraPositionRemoteConfig().IsEnabled &&
        !LevelManager::Instance()->IsSlingshotMode())
        camera->SwitchToPlayCamera();
    rider.Owner().SetActive(true);
    player->EnableControl();
    SetRubberBandingActive(true);
    // Raises its event only once the menu has been left, so ExitMainMenu has to come before
    // StartGame for the music to be announced.
    NotifyPlayModeMusicReady();
}

// The end.

void GameManager::PreGameOver() {
    SetGameStarted(false);
    // The timing is paused rather than ended, since DoRevive resumes it.
    if (const Ref<ScoreManager> scores = ScoreManager::Registered()) scores->RaceTiming.Pause();
}

void GameManager::GameOver() {
    const Ref<RaceManager> race = RaceManager::Registered();
    // A position of 0 is a result too. With a result the race is completed, and neither OnDie nor
    // the revive offer is raised.
    if (race && race->GetPlayerFinishPosition() >= 0) return GameCompleted();  // its result is in already
    NotifyPlayModeMusicStop();
    StopGameplayAudio();
    EventBus::OnDie.Raise();
    AudioLibrary::PlaySFX(SFXAudioType::fallOnGround);
    if (IsNormalMode()) BotManager::Instance()->PauseBots(true);
    HapticManager::Apply(HapticEvent::GameOver);
    EventBus::OnReviveRVShow.Raise();
    if (const Ref<CameraController> camera = CameraController::Registered()) camera->GameOverCamera();
}

void GameManager::DoRevive() {
    if (const Ref<CameraController> camera = CameraController::Registered()) {
        camera->Stop();
        camera->ResetCamera();
    }
    EnableTouch();
    AudioLibrary::PlaySFX(SFXAudioType::revive);
    SetGameStarted(true);
    if (const Ref<CameraController> camera = CameraController::Registered()) camera->ResetRotation();
    RaceManager::Instance()->ReviveScene();
    if (const Ref<ScoreManager> scores = ScoreManager::Registered()) scores->RaceTiming.Resume();
    // Rubber banding is switched on again through the same call as at the start.
    SetRubberBandingActive(true);
    NotifyPlayModeMusicReady();
}

void GameManager::RaceFinished(bool isRaceFinishedWithTrigger) {
    const Ref<RaceManager> race = RaceManager::Registered();
    // A call without an active race changes nothing, not even the sound.
    if (!race || !race->IsRaceActive) return;
    NotifyPlayModeMusicStop();
    StopGameplayAudio();
    SetRubberBandingActive(false);
    race->RaceFinished(isRaceFinishedWithTrigger);
    if (const Ref<PlayerController> player = PlayerController::Registered()) player->ResetSharkMode();
}

void GameManager::GameCompleted() {
    // The flag is set before the event is raised, so a handler that calls back in here returns at
    // once.
    if (std::exchange(isCompleted, true)) return;
    NotifyPlayModeMusicStop();
    StopGameplayAudio();
    EventBus::OnGameCompleted.Raise();
    // Cleared after the event, so handlers of OnGameCompleted can still find the game marked as
    // started.
    SetGameStarted(false);
}

void GameManager::EnableTouch() {
    if (const Ref<TouchManager> touches = TouchManager::Instance()) touches->TouchActive = true;
}
void GameManager::DisableTouch() {
    if (const Ref<TouchManager> touches = TouchManager::Instance()) touches->TouchActive = false;
}

void GameManager::AllTubesAreLoaded() { NOT_BUILT_YET(); }
void GameManager::SpawnObstacles(float startOffset, bool force) {
    const Ref<ObstacleTrampManager> obstacles = ObstacleTrampManager::Instance();
    // Forcing skips the race's own setting, and the race manager is then not asked at all.
    if (obstacles && (force || RaceManager::Instance()->ObstaclesEnabled)) obstacles->Spawn(startOffset);
}
void GameManager::SetPlayerSkin(bool) { NOT_BUILT_YET(); }
void GameManager::SetPlayerFloatie(bool, bool) { NOT_BUILT_YET(); }
void GameManager::SetPlayerGlider(bool) { NOT_BUILT_YET(); }
void GameManager::RemoveExistingLevel() { NOT_BUILT_YET(); }
void GameManager::OpenMenu() { NOT_BUILT_YET(); }
void GameManager::GenerateAndPlay() { NOT_BUILT_YET(); }

}  // namespace flumeway
