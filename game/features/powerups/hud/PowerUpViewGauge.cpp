// The gauge and the tier bar: their looks, how they fill, and the double tap.
#include "game/features/powerups/hud/PowerUpView.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powertiers/PowerTiersText.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/texts/Translator.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/GameInputManager.h"
#include "game/ui/animation/PartMotions.h"
#include "game/ui/hud/ProgressBarView.h"
#include "game/ui/notifications/GameplayNotification.h"
#include "game/ui/notifications/InGameNotificationManager.h"
#include "game/ui/notifications/LayoutItemAnimators.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

void PowerUpView::SetGaugeLook(GaugeLook look) {
    const bool isReady = _isAwaitingActivation = look == GaugeLook::Ready;
    _raysObject->Owner().SetActive(isReady || look == GaugeLook::Running);
    _activateTextRing->Owner().SetActive(isReady);
    _newPowerUpIcon->SetAlpha(look == GaugeLook::Charging && !tierBar.IsSharkSticker() ? _gaugeChargingIconAlpha : 1);
    _newPowerUpIcon->Owner().Parent()->GetComponent<Graphic>()->SetColor(isReady ? _gaugeReadyBgColor
                                                                                 : _iconBgOriginalColor);
    if (!isReady) return StopGaugePulse();
    _doubleTap.Reset();
    SetActivateTextKey();
    StartGaugePulse();
}

// Who has been through the tutorial needs fewer words.
void PowerUpView::SetActivateTextKey() {
    Translator& text = *_activateTextRing->FindBelow<Translator>(true);
    const bool isShort = IsTierMode() && IsGaugeFtueDone() && PowerTiersText::HasKey(PowerTiersText::DoubleTapKey);
    text.key = isShort ? PowerTiersText::DoubleTapKey : _activateDefaultKey;
    text.Translate();
}

void PowerUpView::StartGaugePulse() {
    StopGaugePulse();
    _gaugePulseHandle = PartMotions::Scale(&_newViewGroup->Owner(), 1, _gaugeReadyPulseScale, _gaugeReadyPulseDuration)
                            .Ease(Ease::InOutSine)
                            .Loops(-1, LoopType::Yoyo)
                            .Unscaled()
                            .Start();
}

void PowerUpView::StopGaugePulse() {
    _gaugePulseHandle.Cancel();
    _newViewGroup->Owner().SetLocalScale(Vector3::One());
}

Ref<Sprite> PowerUpView::GetGaugeIconSprite() const {
    if (IsTierMode()) return GetTierIconSprite();
    const PowerUpsManager& powers = *PowerUpsManager::Instance();
    return powers.Gauge.IsFull() && powers.GaugePendingPowerUp != PowerUpType::None
               ? GetSpriteForType(powers.GaugePendingPowerUp)
               : _gaugeUnknownSprite;
}

// A gauge that charges rests off the screen; a full one and the tier bar stay.
void PowerUpView::ShowGaugeIdle(bool animate) {
    PowerUpsManager& powers = *PowerUpsManager::Instance();
    const PowerTiersSession* const tiers = PowerTiersRuntime::ActiveSession();
    const bool isFull = powers.Gauge.IsFull() && GameManager::GameStarted();  // else it is that of the last race
    _isGaugeShown = true;
    isAssigned = _isPowerUpRunning = false;
    roulette.Cancel();
    _pendingFillFrom.reset();
    if (isFull) powers.EnsureGaugePendingPowerUp();
    _viewGroupScaleHandle.Cancel();
    popMotions.Kill();
    Root().SetActive(true);
    StopGaugePulse();
    Icon().Owner().SetLocalScale(Vector3::One());
    if (tiers)
        tierBar.Show({_newViewGroup, _newProgressBarView, _newPowerUpIcon, _raysObject, _activateTextRing, &slide},
                     tiers->Unlocks());
    else tierBar.Hide();
    Icon().SetSprite(GetGaugeIconSprite());

    _displayedGaugeFill = tiers ? tiers->Gauge.Fill() : powers.Gauge.Fill();
    SetBar(_displayedGaugeFill);
    tierBar.RefreshTierSegments(_displayedGaugeFill);
    SetGaugeLook(isFull && !(tiers && tiers->IsSharkAuto()) ? GaugeLook::Ready : GaugeLook::Charging);
    if (isFull || tiers) slide.SlideGaugeIn(animate);
    else slide.SlideGaugeOut(animate);
}

void PowerUpView::HideGauge() {
    EndGaugeFtue(false);
    EndSharkIntro();
    _newProgressBarView->Kill();
    _isGaugeShown = _isPowerUpRunning = false;
    roulette.Cancel();
    _pendingFillFrom.reset();
    _viewGroupScaleHandle.Cancel();
    slide.ShowAtOnce();
    SetGaugeLook(GaugeLook::Running);
    _newViewGroup->Owner().SetActive(false);
}

// Filling.

void PowerUpView::OnGaugeFillChanged(float fill) {
    if (IsTierMode() || !_isGaugeShown || _isPowerUpRunning) return;
    const float before = std::exchange(_displayedGaugeFill, fill);
    if (fill > before) {
        if (!_pendingFillFrom) _pendingFillFrom = before;
        return PeekGauge();
    }
    _pendingFillFrom.reset();
    GaugeProgressBar().SetProgress(nullptr, before, fill, _gaugeFillDuration);
    if (fill > 0) return;
    SetGaugeLook(GaugeLook::Charging);
    slide.SlideGaugeOut(true);
}

void PowerUpView::PeekGauge() {
    slide.SlideGaugeIn(true);
    if (!PowerUpsManager::Instance()->Gauge.IsFull())
        slide.SlideGaugeOut(true, Max(slide.holdSeconds, slide.inSeconds));
}

void PowerUpView::FlushPendingFill() {
    if (const std::optional<float> from = std::exchange(_pendingFillFrom, std::nullopt))
        GaugeProgressBar().SetProgress(nullptr, *from, _displayedGaugeFill, _gaugeFillDuration);
}

// The gauge peeks in with the rhythm of the race's messages.
void PowerUpView::OnNotificationShown(Ref<GameplayNotification> notification) {
    const Ref<SlideLayoutItemAnimator> motion =
        notification ? notification->GetComponent<SlideLayoutItemAnimator>() : nullptr;
    if (!motion) return;
    slide.inSeconds = slide.outSeconds = motion->_animationDuration;
    slide.holdSeconds = motion->_visibilityDuration;
}

void PowerUpView::OnGaugeFilled() {
    if (!_isGaugeShown || _isPowerUpRunning) return;
    _pendingPowerUpType = PowerUpsManager::Instance()->EnsureGaugePendingPowerUp();
    if (IsTierMode() && PowerTiersRuntime::ActiveSession()->IsSharkAuto()) return;
    if (IsTierMode() || _unlockedPowerUpSprites.empty()) FinishRoulettePreview();
    else StartRoulettePreview();
}

void PowerUpView::StartRoulettePreview() {
    SetGaugeLook(GaugeLook::Spinning);
    isAssigned = false;
    SpinRoulette(&PowerUpView::FinishRoulettePreview);
}

void PowerUpView::FinishRoulettePreview() {
    _viewGroupScaleHandle.Cancel();
    Icon().SetSprite(GetSpriteForType(_pendingPowerUpType));
    SetGaugeLook(GaugeLook::Ready);
    HapticManager::Apply(HapticEvent::BoosterPickUp);
    SoundEffect::Play_RouletteClick();
    if (!IsGaugeFtueDone()) TryBeginOverlay();
}

// Anywhere on the screen, also through a tutorial's dim, and in real time.
void PowerUpView::TickDoubleTapActivation() {
    if (!_isAwaitingActivation) return;
    const GameInputManager& input = *GameInputManager::Instance();
    const bool isTouched = std::ranges::count(Input::Touches(), TouchPhase::Began, &PointerTouch::phase) > 0;
    const bool isPressed = input.PointerDown && isTouched;  // not by a thumb that rested beside the one that was lifted
    if (_doubleTap.Tick(isPressed, input.PointerUp, input.PointerPosition, Time::UnscaledNow()))
        TryActivateRevealedPowerUp();
}

void PowerUpView::TryActivateRevealedPowerUp() {
    if (_isPowerUpRunning) return;
    EndGaugeFtue(true);
    _isPowerUpRunning = true;  // first: the gauge that empties is not to be shown
    if (PowerUpsManager::Instance()->TryActivateGaugePowerUp()) _isAwaitingActivation = false;
    else _isPowerUpRunning = false;
}

// The tier bar.

Ref<Sprite> PowerUpView::GetTierIconSprite() const {
    return IsSharkModeBar() ? PowerTiersRuntime::Instance()->CurrentSharkSticker()
                            : GetSpriteForType(PowerUpType::Shark);
}

void PowerUpView::TickTierFill() {
    constexpr float TierFillCatchUpPerSecond = 0.4f, TierFillRedrawStep = 0.002f;
    const PowerTiersSession* const tiers = PowerTiersRuntime::ActiveSession();
    if (!tiers || !_isGaugeShown) return;
    tierBar.FitTierShape(_isPowerUpRunning || _isSharkTutorial || _displayedGaugeFill >= 1 || tiers->Gauge.IsFull());
    if (_isPowerUpRunning) return tierBar.RefreshTierSegments(isAssigned ? GaugeProgressBar().FillAmount() : 1);
    const float fill = Min(tiers->Gauge.Fill(), _displayedGaugeFill + TierFillCatchUpPerSecond * Time::Delta());
    if (std::exchange(_displayedGaugeFill, fill) == fill) return;
    if (fill <= 0 || fill >= 1 || Abs(fill - tierBar.DrawnFill()) >= TierFillRedrawStep)
        tierBar.RefreshTierSegments(fill);
}

void PowerUpView::OnTierChanged(int previous, int tier) {
    if (!IsTierMode()) return;
    if (tier > previous) ShowTierToast(tier);
    if (!_isGaugeShown || _isPowerUpRunning) return;
    if (tier < PowerTierGauge::MaxTier && !PowerUpsManager::Instance()->isPowerupCollected)
        SetGaugeLook(GaugeLook::Charging);
    slide.SlideGaugeIn(true);
}

// A player's very first shark is announced by the tutorial.
bool PowerUpView::TryGetTierToastType(int tier, bool isSharkAuto, bool isGaugeFtueDone, NotificationType& type) {
    using enum NotificationType;
    type = tier == 1 ? PowerTierSpeed : tier == 2 ? PowerTierFlying : PowerTierShark;
    return tier > 2 ? isSharkAuto || isGaugeFtueDone : tier > 0;
}

bool PowerUpView::IsTierToastDue(NotificationType type, int tier, bool isSharkRunning) {
    switch (type) {
        case NotificationType::PowerTierSpeed: return tier > 0;
        case NotificationType::PowerTierFlying: return tier > 1;
        case NotificationType::PowerTierShark: return tier > 2 || isSharkRunning;
        default: return true;
    }
}

void PowerUpView::ShowTierToast(int tier) {
    const Ref<InGameNotificationManager> messages = InGameNotificationManager::Registered();
    if (!messages || !GameManager::GameStarted() || IsSharkModeBar()) return;
    NotificationType type{};
    if (TryGetTierToastType(tier, PowerTiersRuntime::ActiveSession()->IsSharkAuto(), IsGaugeFtueDone(), type))
        messages->NotificationView()->NewNotif(NotifInfo(type));
}

}  // namespace flumeway
