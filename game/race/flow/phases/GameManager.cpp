// State, the main menu, and small services.
#include "game/race/flow/phases/GameManager.h"

#include "game/debug/RaceGameplayUiDebugVisibility.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/GamePause.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/skins/ShopItemsPreviewManager.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/profiles/PlayerProfile.h"
#include "game/race/flow/profiles/PlayerProfileGenerator.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/TouchManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/race/PreRunScreen.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(GameManager, _hapticManager, _directionalLight, poolController, isDevMode)

namespace {

Static<bool> gameStarted, isMainMenuActive, isMainMenuScreenOpened;
Static<int> mainMenuSessionId;
const PlayerPrefsInt GAME_COUNT("GAME_COUNT", 0, true);

}  // namespace

bool GameManager::GameStarted() { return *gameStarted; }
void GameManager::SetGameStarted(bool value) { gameStarted = value; }
bool GameManager::IsMainMenuActive() { return *isMainMenuActive; }
int GameManager::MainMenuSessionId() { return *mainMenuSessionId; }
bool GameManager::IsMainMenuScreenOpened() { return *isMainMenuScreenOpened; }
Ref<SceneObject> GameManager::PoolWater() const { return poolController ? poolController->PoolWater : nullptr; }

void GameManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    EventBus::OnRaceStart.Add(this, &GameManager::OnGameplayEngaged);
    EventBus::OnSlingshotPlay.Add(this, &GameManager::OnGameplayEngaged);
    EventBus::OnBackButtonClicked.Add(this, &GameManager::OnBackButtonClicked);
    EventBus::OnGameCompleted.AddOwned(this, &GameManager::IncrementGameCount);
}

void GameManager::OnBackButtonClicked() {
    if (GameStarted() && !IsMainMenuActive()) _gameplayEngaged = true;
}

// The main menu.

void GameManager::BeginMainMenu() {
    ++*mainMenuSessionId;
    isMainMenuActive = true;
    isMainMenuScreenOpened = false;
}

void GameManager::EnterMainMenu() {
    if (const Ref<CharController> rider = PlayerController::Rider()) rider->Owner().SetActive(true);
    BeginMainMenu();
    LoadDefaultMainMenu(CancelToken::LifeOf(*this));
    RaceGameplayUiDebugVisibility::ClearNormalCupDeathTransition();
    RaceGameplayUiDebugVisibility::Refresh();
}

Task<> GameManager::LoadDefaultMainMenu(CancelToken) {
    const int session = MainMenuSessionId();
    const bool preserve = ShouldPreserveLevelForMainMenu();
    restart.Stop();
    LevelManager::Instance()->SetLevelLoaded(false);
    CupRouletteManager::mustInitRaceForCupRouletteNonNeutral = false;
    if (preserve) {
        gameEndReason = GameEndReason::None;
    } else if (gameEndReason == GameEndReason::Aborted && WorldManager::Instance()->environment) {
        const Task<> unload = WorldManager::Instance()->UnloadWorldEnvironment();
        co_await unload;
        if (session != MainMenuSessionId()) co_return;
        gameEndReason = GameEndReason::None;
    }
    GameInitialized = false;
    OnMainMenuLoaded();
    InitRace(!preserve, preserve, false);
    if (FtueRaceHelper::ShouldAutoStartDirectRace()) GameStartFromMainMenuBtn();
}

void GameManager::CleanInterface() {
    UIManager::Instance()->Clean();
    NavigationBar::Instance()->Hide(true);
}

void GameManager::OnMainMenuLoaded() {
    GamePause::ForceRelease();
    RestoreTouchInput();
    LeaguesManager& leagues = *LeaguesManager::Instance();
    if (leagues.ShouldAutoOpenForPendingRank()) return leagues.OpenLeaguesScreen(false, nullptr);
    CleanInterface();
    ScreenManager::Instance()->PreloadScreenAsync<PreRunScreen>();
    if (!FtueRaceHelper::ShouldAutoStartDirectRace()) NavigationBar::Instance()->OpenTab<MainMenuScreen>();
}

void GameManager::ExitMainMenu() {
    isMainMenuScreenOpened = false;
    if (!std::exchange(*isMainMenuActive, false)) return;
    ++*mainMenuSessionId;
    onMainMenuExited.Raise();
    RaceGameplayUiDebugVisibility::Refresh();
}

bool GameManager::IsMainMenuTransitionFinished() {
    const Ref<LevelManager> level = LevelManager::Registered();
    return level && level->IsLoaded();
}

void GameManager::NotifyHubEnvironmentReady() {
    EventBus::OnEnvironmentLoad.Raise();
    if (IsMainMenuActive() && !GameStarted()) onMainMenuReady.Raise(MainMenuSessionId());
}
void GameManager::NotifyMainMenuScreenOpened() {
    isMainMenuScreenOpened = true;
    if (IsMainMenuActive() && !GameStarted()) onMainMenuScreenOpened.Raise(MainMenuSessionId());
}

// Sound.

void GameManager::NotifyPlayModeMusicReady() {
    if (!IsMainMenuActive() && LevelManager::IsNormalMode()) onPlayModeMusicReady.Raise();
}
void GameManager::StopGameplayAudio() {
    const Ref<AudioManager> audio = AudioManager::Registered();
    if (audio && audio->IsInitialized()) audio->StopGameplayAudio();
    else EventBus::OnGameplayAudioStop.Raise();
}

// The player.

void GameManager::IncrementGameCount() { GAME_COUNT.Add(1); }
void GameManager::ResetGameCount() { GAME_COUNT.SetValue(0); }
bool GameManager::IsNewPlayer() { return GAME_COUNT.Value() == 0; }

void GameManager::SetPlayerSkin(bool isInitialization) {
    PlayerController::Instance()->characterController->charVisualController->SetVisual(
        true, PlayerProfileGenerator::PlayersProfile(), isInitialization);
}

static Ref<SceneObject> ModelForShopStage(CardType type) {
    const Ref<CardManager> cards = CardManager::Registered();
    const bool isWanted =
        cards && GameManager::IsMainMenuActive() && FeatureManager::IsOn(&FeatureConfiguration::Cards);
    return isWanted ? cards->GetSelectedModel(type) : nullptr;
}
void GameManager::SetPlayerFloatie(bool, bool updatePreview) {
    const Ref<SceneObject> floatie = updatePreview ? ModelForShopStage(CardType::Floatie) : nullptr;
    if (floatie) ShopItemsPreviewManager::Instance()->InitializeFloatie(*floatie);
}
void GameManager::SetPlayerGlider(bool) {
    const Ref<SceneObject> glider = ModelForShopStage(CardType::Glider);
    if (glider) ShopItemsPreviewManager::Instance()->InitializeGlider(*glider);
}

void GameManager::EnableTouch() { TouchManager::Instance()->TouchActive = true; }
void GameManager::DisableTouch() { TouchManager::Instance()->TouchActive = false; }

const char* GameManager::GetOrdinalPostfix(int num) {
    if (Localization::LanguageCode() != LocalizationLanguageCode::englishLanguageCode) return "";
    const int last = num / 10 % 10 == 1 ? 0 : num % 10;  // 11th, but 21st
    return last == 1 ? "st" : last == 2 ? "nd" : last == 3 ? "rd" : "th";
}

}  // namespace flumeway
