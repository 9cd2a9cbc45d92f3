#include "game/ui/hud/InGameScreen.h"

#include "engine/core/Time.h"
#include "engine/interface/Label.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/foundation/GamePause.h"
#include "game/foundation/motion/Vibration.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/cups/rounds/QualificationPopUp.h"
#include "game/meta/shop/chests/ChestroomController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/Veil.h"
#include "game/ui/hud/ProgressBarView.h"
#include "game/ui/hud/RaceViews.h"
#include "game/ui/notifications/NewNotificationView.h"
#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(InGameScreen, playerProgress, playerPosText, _playerPosBgCanvasGroup, chestRoomKeysPopUp, killCountPopUp,
       killCountPopUpElimination, qualificationPopUp, ranks, powerUpView, backButton, ranksGroup,
       playerDistanceProgressTracker)
METHODS(InGameScreen, Callback_OnBackButtonClicked)

void InGameScreen::OnCreate() {
    UIScreen::OnCreate();
    const RectTransform& powers = *RectTransform::Of(powerUpView->Owner());
    _powerUpAuthoredAnchorMin = powers.AnchorMin();
    _powerUpAuthoredAnchorMax = powers.AnchorMax();
    _powerUpAuthoredAnchoredPosition = powers.AnchoredPosition();
    _ranksAuthoredPosition = RectTransform::Of(*ranksGroup)->AnchoredPosition();
    _notificationView = FindBelow<NewNotificationView>(true);
}

void InGameScreen::Initialize() {
    if (std::exchange(_initialised, true)) return;
    qualificationPopUp->Init();
    EventBus::OnGameCompleted.Add(this, &InGameScreen::OnRaceExitStarted);
    EventBus::OnFinishJumpStart.Add(this, &InGameScreen::ClearViewOfDive);
}

void InGameScreen::Open(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Open(useTransition, std::move(transitionParams));
    Initialize();
    backButton->SetActive(!FtueRaceHelper::IsFtueCupRaceWithinFirstThreeRaces());
    _showProgress = LevelManager::CurrentMode() != LevelMode::Slingshot;
    if (_showProgress && ChestroomController::Instance()->CanSpawnKey()) chestRoomKeysPopUp->Arm();
    HideRanks();
    if (_rankShift > 0) SetRankShift(0);
    KeepRankBelowSharkBar();
    playerProgress->UpdateLevelText();
    playerProgress->Owner().SetActive(false);  // until it has something to show
    playerPosText->Owner().SetActive(_showProgress);
    PlacePowers();
    killCountPopUp->Owner().SetActive(false);
    killCountPopUpElimination->Init();
    _place.Set(PlayerController::Instance()->CurrentRacePosition);
    _isPlaceNew = true;
    _crowned = nullptr;
    UpdatePositionText(_place.Shown());
    playerDistanceProgressTracker->StopTracking();
}

void InGameScreen::Close(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Close(useTransition, std::move(transitionParams));
    qualificationPopUp->Hide();
    _showProgress = false;
    playerProgress->Owner().SetActive(false);  // the next screen shows the player's coins there
}

// Who leaves a lane beside the pool has his result only in the water.
void InGameScreen::ClearViewOfDive() {
    if (_showProgress) Close(true);
}

// At its place there is the gauge; without one, the power that runs stands at the top.
void InGameScreen::PlacePowers() {
    constexpr Vector2 TopCentre{0.5f, 1}, BelowTop{0, -400};
    RectTransform& powers = *RectTransform::Of(powerUpView->Owner());
    const bool hasGauge = LevelManager::IsNormalMode() && PowerUpsManager::IsGaugeActivationEnabled();
    powers.SetAnchors(hasGauge ? _powerUpAuthoredAnchorMin : TopCentre,
                      hasGauge ? _powerUpAuthoredAnchorMax : TopCentre);
    powers.SetAnchoredPosition(hasGauge ? _powerUpAuthoredAnchoredPosition : BelowTop);
    powerUpView->RefreshGaugeVisibility();
}

void InGameScreen::OnFrame() {
    KeepRankBelowSharkBar();
    const Ref<UIManager> manager = UIManager::Registered();
    if (!_initialised || !_showProgress || !manager || !dynamic_cast<InGameScreen*>(manager->CurrentScreen().Get()))
        return;
    playerProgress->Owner().SetActive(true);
    ShowWay();
    ShowPlace();
    CrownLeader();
}

// A flight counts where it ends, and all at once.
void InGameScreen::ShowWay() {
    constexpr float GlideSeconds = 0.1f;  // for two thirds of the way
    const float way = GameManager::Instance()->GetPlayerProgressPercent(PlayerController::Rider()) / 100;
    _shownWay = _isPlaceNew ? way : Lerp(_shownWay, way, 1 - Exp(-Time::Delta() / GlideSeconds));
    playerProgress->ShowProgress(_shownWay);
}

// The place.

void InGameScreen::HideRanks() {
    for (const Part& badge : ranks) badge->SetActive(false);
    playerPosText->Owner().SetActive(true);
}

void InGameScreen::ShowPlace() {
    constexpr float LastMetres = 50;  // of the way; a glide that will end in the pool has none left
    const PlayerController& player = *PlayerController::Instance();
    const CharController& rider = *player.characterController;
    const float left = rider.isFinishJump() ? 0 : rider.pathFollower->RaceSortRemaining;
    const bool isFinishing = left < LastMetres;
    _place.Follow(FtueRaceHelper::PlaceBeforeFinish(player.CurrentRacePosition, left));
    const bool isSettled = isFinishing || std::exchange(_isPlaceNew, false);  // a revived rider is placed after Open
    const bool isOther = isSettled ? _place.CatchUp() : _place.Advance(Time::Delta());
    if (isOther) UpdatePositionText(_place.Shown());
}

// The player by the place that is shown, else the first of his rivals. Those who ride abreast pass each other all the
// time: the bar follows them, but a rival's crown stays until he has been behind for a moment.
void InGameScreen::CrownLeader() {
    constexpr float Patience = 0.5f;  // seconds
    const bool isPlayerFirst = _place.Shown() == 0;
    const auto& racers = RaceManager::Instance()->RacingCharacters();
    const auto first = std::ranges::find_if(
        racers, [&](const Ref<CharController>& racer) { return racer && racer->IsPlayer() == isPlayerFirst; });
    const Ref<CharController> leader = first == racers.end() ? nullptr : *first;
    playerProgress->SetLeader(leader);
    _crownedBehind = leader == _crowned ? 0 : _crownedBehind + Time::Delta();
    const bool isAmongRivals = !isPlayerFirst && _crowned && !_crowned->IsPlayer() && _crowned->CharacterAlive();
    if (leader == _crowned || (isAmongRivals && _crownedBehind < Patience)) return;
    _crowned = leader;
    for (const Ref<CharController>& racer : racers)
        if (racer) racer->charVisualController->UpdateFirst3Effects(racer == leader ? 0 : 1);
}

void InGameScreen::UpdatePositionText(int racePosition) {
    constexpr float POS_BUMP = 0.25f, POS_BUMP_DURATION = 0.5f;
    ranksGroup->SetActive(_showProgress);
    if (!_showProgress) return;
    const bool hasBadge = racePosition >= 0 && racePosition < int(ranks.size());
    _playerPosBgCanvasGroup->alpha = hasBadge ? 0 : 1;
    HideRanks();
    if (hasBadge) {
        playerPosText->Owner().SetActive(false);
        ranks[size_t(racePosition)]->SetActive(true);
    }
    playerPosText->SetText(std::to_string(racePosition + 1));
    const Part holder = playerPosText->Owner().Parent();
    _posBumpHandle.Cancel();
    holder->SetLocalScale(Vector3::One());
    _posBumpHandle = Vibration::BumpScale(holder, POS_BUMP, POS_BUMP_DURATION, Ease::OutElastic, Ease::InOutSine);
}

void InGameScreen::SetRankShift(float shift) {
    _rankShift = shift;
    RectTransform::Of(*ranksGroup)->SetAnchoredPosition(_ranksAuthoredPosition - Vector2(0, shift));
    _notificationView->SetCentreShift(shift);
}

void InGameScreen::KeepRankBelowSharkBar() {
    constexpr float RankBelowSharkBarGap = 10;
    float barBottom = 0;  // of the world
    if (!powerUpView->TryGetSharkBarBottom(barBottom)) return;
    const Part holder = playerPosText->Owner().Parent();
    const Vector3 at = ranksGroup->Position();
    const float top = ranksGroup->LocalPosition().y + _rankShift + holder->LocalPosition().y +
                      RectTransform::Of(*holder)->GetRect().Top();
    const float bar = ranksGroup->Parent()->ToLocal({at.x, barBottom, at.z}).y;
    const float needed = top - (bar - RankBelowSharkBarGap);
    if (needed > _rankShift) SetRankShift(needed);
}

// The way out.

// The button outlasts a fall and the finish by a moment. A fall has its own way to the menu, which would then end the
// next race; who has finished is paid by his result, and would get the coins of the way twice.
void InGameScreen::Callback_OnBackButtonClicked() {
    const Ref<CharController> rider = PlayerController::Rider();
    if (rider && (!rider->CharacterAlive() || RaceManager::Instance()->HasFinished(rider))) return;
    HideRaceHudForExit();
    GameManager::Instance()->GameAborted();
    LevelManager::Instance()->SetLevelLoaded(false);
    const auto leave = [] {
        GamePause::ForceRelease();
        EliminationRaceManager::TransitionToMainMenu();
    };
    AdsController::Instance()->ShowInterstitial(std::nullopt, leave, false, AnalyticsController::HombeBUuttoFS,
                                                AdsController::InterstitialCategory::Fail);
}

void InGameScreen::HideRaceHudForExit() {
    _showProgress = false;
    HideButton();
    qualificationPopUp->Hide();
    ranksGroup->SetActive(false);
    playerPosText->Owner().SetActive(false);
}

void InGameScreen::SetDebugRaceOverlayHidden(bool hidden) const {
    const Part keys = chestRoomKeysPopUp ? &chestRoomKeysPopUp->Owner() : nullptr;
    for (const Part& part : {backButton, ranksGroup, keys})
        if (part) SetVeiled(*part, hidden);
}

}  // namespace flumeway
