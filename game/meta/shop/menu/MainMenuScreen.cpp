#include "game/meta/shop/menu/MainMenuScreen.h"

#include "engine/data/Preferences.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/PowerRecords.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/missions/ConsecutivePlayDaysTracker.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/views/SpecialMissionsWidget.h"
#include "game/meta/shop/chests/ChestRoomPopup.h"
#include "game/meta/shop/chests/ChestroomController.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/menu/MainMenuPreviewManager.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/meta/shop/menu/RewardBubbleController.h"
#include "game/presentation/audio/LoopingSfx.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/FovManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/UIButtonView.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/transitions/SimpleTransitions.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

class IAPShopScreen;
class PowerUpsScreen;
class PowerUpsUIV2Screen;
class CupScreen;
class MissionsScreen;

FIELDS(MainMenuScreen, CupHUD, ProgressionMapHud, LeaguesWidget, _specialMissionsWidget, _highCameraLocalPosition,
       _waterLoop, _waterLoopVolume)
METHODS(MainMenuScreen, Callback_OnPlayButtonClicked, Callback_OnPlayWithBoosterButtonClicked,
        Callback_OnCupHUDButtonClicked)
FIELDS(NewMainMenuScreen)

namespace {

void HideRewardBubble() {
    if (!FeatureManager::Configuration().RewardBubble) return;
    if (const Ref<RewardBubbleController> bubble = RewardBubbleController::Registered()) bubble->Hide();
}

}  // namespace

void MainMenuScreen::OnCreate() {
    UIScreen::OnCreate();
    ScreenManager::Instance()->RegisterScreenInCache(Ref<MainMenuScreen>(this));
}

void MainMenuScreen::OnStart() {
    UIScreen::OnStart();
    if (!CupHUD) return;
    if (const Ref<UIButtonView> feel = CupHUD->GetComponent<UIButtonView>()) feel->SetEnabled(false);
    if (const Ref<Button> button = CupHUD->GetComponent<Button>()) button->SetEnabled(false);
}

void MainMenuScreen::OnEnable() { Listen(GameManager::onMainMenuReady, &MainMenuScreen::OnMainMenuReady); }
void MainMenuScreen::OnApplicationPause(bool paused) {
    if (paused) return;
    ConsecutivePlayDaysTracker::TryRegisterPlayDay();
    if (IsActiveAndEnabled()) RefreshSpecialMissionsWidget();
    _googlePromotionController.HandleApplicationResumed();
}

void MainMenuScreen::Open(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Open(useTransition, transitionParams);
    SetupCamera();
    StartWaterLoop();
    if (useTransition) Slide(transitionParams, true);
    ApplyFlowLevel();
    ConsecutivePlayDaysTracker::TryRegisterPlayDay();
    const FeatureConfiguration& features = FeatureManager::Configuration();
    const int level = FeatureManager::CurrentLevel();
    if (const Ref<LeaguesManager> leagues = LeaguesManager::Registered()) leagues->ReportLeagueMissionProgress();
    SkinMissionsService::TryGrantMaxedSlingshotReachPoolSkinRewards();
    const Ref<RewardBubbleController> bubble = features.RewardBubble ? RewardBubbleController::Registered() : nullptr;
    if (bubble) bubble->TryShow();
    if (LeaguesWidget) LeaguesWidget->SetActive(features.Leagues.Config().IsUiEnabled(level));
    if (const Ref<flumeway::CurrencyHUD> bar = CurrencyHUD::Registered())
        bar->Show(CurrencyHUD::Layout::MainMenu, features.Shop.Config().IsUiEnabled(level));
    RefreshSpecialMissionsWidget();
    AskForTurns();
    _googlePromotionController.TryShow();
    EventBus::OnMainMenu.Raise();
    PreloadSkinShopScreenAsync(CancelToken::LifeOf(*this));
}

void MainMenuScreen::Close(bool useTransition, TransitionParams transitionParams) {
    _googlePromotionController.CancelPendingShow();
    _googlePromotionController.HideBanner();
    UIScreen::Close(useTransition, transitionParams);
    if (_waterLoop) _waterLoop->Stop();
    if (useTransition) Slide(transitionParams, false);
}

void MainMenuScreen::RefreshSpecialMissionsWidget() const {
    if (const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Registered()) event->RefreshEventState();
    if (_specialMissionsWidget) _specialMissionsWidget->Refresh();
}

void MainMenuScreen::EnsureVisibleForReturn() {
    Owner().SetActive(true);
    if (const Ref<CanvasGroup> group = GetCanvasGroup()) {
        group->alpha = 1;
        group->interactable = group->blocksRaycasts = true;
    }
    Owner().SetPosition(UIManager::Instance()->Owner().Position());
    SetupCamera();
}

void MainMenuScreen::ApplyMaiunMenuCameraView() { SetupCamera(); }
void MainMenuScreen::SetupCamera() {
    constexpr float FieldOfView = 65, FarClipPlane = 100;
    constexpr Vector3 CameraEuler{32, 3, 0};
    if (const Ref<FovManager> fov = FovManager::Registered()) fov->Kill();
    const Ref<CameraController> rig = CameraController::Registered();
    if (!rig) return;
    rig->PrepareForMainMenuView();
    rig->SetFoV(FieldOfView);
    rig->SetFarClipPlane(FarClipPlane);
    rig->SetCameraActive(true);
    if (rig->camera) rig->camera->Owner().SetLocalPlace(_highCameraLocalPosition, Quaternion::Euler(CameraEuler));
}

void MainMenuScreen::StartWaterLoop() {
    if (!_waterLoop || !AudioLibrary::Registered() || _waterLoop->IsPlaying()) return;
    if (const Ref<AudioClip> clip = AudioLibrary::GetSFXAudioClip(SFXAudioType::slideWaterLoop))
        _waterLoop->Play(clip, _waterLoopVolume, 1);
}

// The view moves along with the tabs.
void MainMenuScreen::Slide(const TransitionParams& transitionParams, bool isIn) const {
    const auto* const tabs = dynamic_cast<const UISlideTransitionParams*>(transitionParams.get());
    const Ref<CameraController> rig = CameraController::Registered();
    if (!tabs || tabs->PrevIndex == -1 || !rig) return;
    if (tabs->PrevIndex < tabs->NextIndex) isIn ? rig->SlideInRight() : rig->SlideOutRight();
    else isIn ? rig->SlideInLeft() : rig->SlideOutLeft();
}

void MainMenuScreen::ApplyFlowLevel() {
    const FeatureConfiguration& features = FeatureManager::Configuration();
    const int level = FeatureManager::CurrentLevel();
    const Ref<NavigationBar> bar = NavigationBar::Registered();
    if (bar) {
        bar->SetUnlockedState<IAPShopScreen>(features.Shop.Config().IsUiEnabled(level));
        bar->SetUnlockedState<PowerUpsScreen>(features.PowerUps.Config().IsUiEnabled(level));
        bar->SetUnlockedState<CupScreen>(bool(features.Cups));
        bar->SetUnlockedState<MissionsScreen>(features.Missions.Config().IsUiEnabled(level));
    }
    TopOffCoinsForCards();
    if (bar) bar->SetUnlockedState<PowerUpsUIV2Screen>(features.PowerUps.Config().IsUiEnabled(level));
    const Ref<CupRouletteManager> roulette = CupRouletteManager::Registered();
    const bool hasMap = bool(features.ProgressionMap);
    if (CupHUD) CupHUD->SetActive(!hasMap && roulette && roulette->WasCurrentCupFailedOrLeft());
    if (ProgressionMapHud) ProgressionMapHud->SetActive(hasMap);
}

// Once, so that the first lesson about cards can end with an upgrade.
void MainMenuScreen::TopOffCoinsForCards() {
    const Ref<CardManager> cards = FeatureManager::Configuration().Cards ? CardManager::Instance() : nullptr;
    if (!cards || Preferences::Has(FTUE_CARDS_SCREEN_COINS_ADJUSTED_KEY)) return;
    CurrencyManager& currencies = *CurrencyManager::Instance();
    currencies.GiveStartingAmounts();  // this menu may open before the loading has ended
    const int missing = cards->ItemCards().at(0)->UpgradeCost() - currencies.GetBalance(CurrencyType::Coins);
    if (missing > 0)
        currencies.AddBalance(CurrencyType::Coins, missing, TransactionPlacement::card_screen_unlocking_top_off);
    Preferences::SetInt(FTUE_CARDS_SCREEN_COINS_ADJUSTED_KEY, 1);
}

// Each has a turn of its own, and looks then whether it is due.
void MainMenuScreen::AskForTurns() {
    const Ref<MainMenuTurns> turns = MainMenuTurns::Registered();
    if (!turns) return;
    if (const Ref<LeaguesManager> leagues = LeaguesManager::Registered()) leagues->AskForTurn();
    turns->Ask(MenuTurn::ChestRoom, {.open = [this] {
                   const Ref<ChestroomController> chests = ChestroomController::Registered();
                   if (!chests || chests->KeysCount() < ChestroomController::MaxKeys) return false;
                   StartRoutine(ChestRoomPopupPresenter::OpenWhenClear(EChestRoomOpenSource::MAIN_MENU, nullptr));
                   return true;
               }});
    turns->Ask(MenuTurn::EventIntroduction,
               {.open =
                    [] {
                        const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Registered();
                        if (!event || !event->ShouldAutoOpenIntroScreen()) return false;
                        event->OpenSpecialMissionsScreen(false, nullptr, false, "main_menu_auto", false);
                        return true;
                    },
                .onSeen = [] { SpecialMissionsManager::Instance()->MarkIntroScreenShown(); }});
}

Task<> MainMenuScreen::PreloadSkinShopScreenAsync(CancelToken) {
    const Type* const skinShop = Type::Find("SkinShopScreen");
    const Ref<ScreenManager> screens = ScreenManager::Registered();
    if (!skinShop || !screens || screens->HasCachedScreen(*skinShop)) co_return;
    while (!LevelManager::Registered() || !LevelManager::Instance()->IsLoaded()) co_await NextFrame();
    co_await NextFrame();
    if (!screens) co_return;
    const ScreenManager::ScreenTask load = screens->PreloadScreenAsync(skinShop);
    co_await load;
}

void MainMenuScreen::OnMainMenuReady(int session) {
    if (!GameManager::IsMainMenuActive() || session != GameManager::MainMenuSessionId()) return;
    ApplyMaiunMenuCameraView();
    StartWaterLoop();
}

void MainMenuScreen::StartRace() {
    HideRewardBubble();
    GameManager::Instance()->GameStartFromMainMenuBtn();
}
void MainMenuScreen::Callback_OnPlayWithBoosterButtonClicked() {
    HideRewardBubble();
    GameManager::Instance()->GameStartWithBoostBtn(AnalyticsController::StartBoost);
}

static void ShowPreview() {
    const Ref<MainMenuPreviewManager> preview = MainMenuPreviewManager::Registered();
    if (!preview) return;
    preview->SetMainMenuView(true);
    preview->RestoreSelectedCardsPreview();
}
static void SetRaceCameraActive(bool active) {
    if (const Ref<CameraController> rig = CameraController::Registered()) rig->SetCameraActive(active);
}

void NewMainMenuScreen::Open(bool useTransition, TransitionParams transitionParams) {
    MainMenuScreen::Open(useTransition, std::move(transitionParams));
    ShowPreview();
    SetRaceCameraActive(false);
    GameManager::NotifyMainMenuScreenOpened();
}
void NewMainMenuScreen::EnsureVisibleForReturn() {
    MainMenuScreen::EnsureVisibleForReturn();
    ShowPreview();
    SetRaceCameraActive(false);
}
void NewMainMenuScreen::ApplyMaiunMenuCameraView() {
    SetupCamera();
    SetRaceCameraActive(false);
}
void NewMainMenuScreen::OnClosed() {
    if (const Ref<MainMenuPreviewManager> preview = MainMenuPreviewManager::Registered())
        preview->SetMainMenuView(false);
    SetRaceCameraActive(true);
    MainMenuScreen::OnClosed();
}

}  // namespace flumeway
