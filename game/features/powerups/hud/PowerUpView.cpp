#include "game/features/powerups/hud/PowerUpView.h"

#include "engine/core/Time.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/texts/Translator.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/animation/PartMotions.h"
#include "game/ui/hud/ProgressBarView.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpSprite, Type, FIELD_AS(Icon, "Sprite"))
FIELDS(PowerUpView, _viewGroup, _powerUpIcon, _progressBarView, _powerUpBg, _rankGroup, _newViewGroup, _newPowerUpIcon,
       _newProgressBarView, _raysObject, _activateTextRing, _powerUpSprites, _gaugeUnknownSprite, _sharkModeSparkle,
       _durationRoulette, _scaleUpDuration, _scaleDownDuration, _gaugeFillDuration, _gaugeChargingIconAlpha,
       _gaugeReadyPulseScale, _gaugeReadyPulseDuration, _gaugeReadyBgColor, _gaugeSlideInDuration,
       _gaugeSlideOutDuration, _gaugePeekHoldDuration, _gaugeHiddenMargin, _doubleTapMaxInterval,
       _doubleTapMaxTapDuration, _doubleTapMaxMoveScreenFraction, _ftueDimColor, _ftueTimeScale, _ftueAirTimeScale,
       _ftueCameraTimeScale, _ftueDimFadeDuration)

bool PowerUpView::IsTierMode() { return PowerTiersRuntime::IsRaceActive(); }
bool PowerUpView::IsSharkModeBar() { return PowerTiersRuntime::IsSharkUpgradesRace(); }
bool PowerUpView::IsGaugeMode() { return LevelManager::IsNormalMode() && PowerUpsManager::IsGaugeActivationEnabled(); }

SceneObject& PowerUpView::Root() const { return (_isGaugeShown ? _newViewGroup : _viewGroup)->Owner(); }
Image& PowerUpView::Icon() const { return *(_isGaugeShown ? _newPowerUpIcon : _powerUpIcon); }
ProgressBarView& PowerUpView::GaugeProgressBar() const {
    return *(_isGaugeShown ? _newProgressBarView : _progressBarView);
}

void PowerUpView::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    _iconBgOriginalColor = _newPowerUpIcon->Owner().Parent()->GetComponent<Graphic>()->GetColor();
    _activateDefaultKey = _activateTextRing->FindBelow<Translator>(true)->key;
    overlay.settings = {.dimColor = _ftueDimColor,
                        .timeScale = _ftueTimeScale,
                        .airTimeScale = _ftueAirTimeScale,
                        .cameraTimeScale = _ftueCameraTimeScale,
                        .fadeSeconds = _ftueDimFadeDuration};
    _doubleTap.MaxTapDuration = _doubleTapMaxTapDuration;
    _doubleTap.MaxTapInterval = _doubleTapMaxInterval;
    _doubleTap.MaxTapMoveScreenFraction = _doubleTapMaxMoveScreenFraction;
    slide.inSeconds = _gaugeSlideInDuration;
    slide.holdSeconds = _gaugePeekHoldDuration;
    slide.outSeconds = _gaugeSlideOutDuration;
    slide.hiddenMargin = _gaugeHiddenMargin;
    slide.onShown = [this] { FlushPendingFill(); };
    slide.Bind(*_newViewGroup);
}

// After the manager, which decides at the start of a race whether it has tiers.
void PowerUpView::OnStart() {
    EventBus::OnRaceStart.Add(this, &PowerUpView::RefreshGaugeVisibility);
    EventBus::OnRevive.Add(this, &PowerUpView::RefreshGaugeVisibility);  // the screen opens before the race goes on
    EventBus::OnGameCompleted.Add(this, &PowerUpView::OnPowerUpInterrupted);
    EventBus::OnBackButtonClicked.Add(this, &PowerUpView::OnPowerUpInterrupted);
    EventBus::OnNotificationShown.Add(this, &PowerUpView::OnNotificationShown);
    EventBus::OnDie.Add(this, &PowerUpView::OnRiderLost);
    EventBus::OnFinishJumpStart.Add(this, &PowerUpView::OnFinishJumpStart);
    PowerUpsManager::Instance()->Gauge.OnFillChanged.Add(this, &PowerUpView::OnGaugeFillChanged);
    PowerUpsManager::Instance()->Gauge.OnFilled.Add(this, &PowerUpView::OnGaugeFilled);
    PowerTiersRuntime::Instance()->TierChanged.Add(this, &PowerUpView::OnTierChanged);
    PowerTiersRuntime::Instance()->SharkExtended.Add(this, &PowerUpView::OnSharkExtended);
    RefreshGaugeVisibility();
}

void PowerUpView::OnFrame() {
    overlay.TickFtueSlowMotion();
    TickSharkTutorial();
    TickDoubleTapActivation();
    TickTierFill();
    TickRoulette();
}

void PowerUpView::RefreshGaugeVisibility() {
    _isGaugeAwayForFinish = false;
    CheckUnlockedPowerUps();
    if (IsGaugeMode()) {
        _viewGroup->Owner().SetActive(false);
        if (!_isPowerUpRunning) ShowGaugeIdle(false);
    } else if (_isGaugeShown) {
        HideGauge();
    } else if (!PowerUpsManager::Instance()->isPowerupCollected && !roulette.IsActive()) {
        _viewGroup->Owner().SetActive(false);
    }
}

void PowerUpView::CheckUnlockedPowerUps() {
    _unlockedPowerUpSprites = _powerUpSprites;
    std::erase_if(_unlockedPowerUpSprites, [](const PowerUpSprite& entry) {
        return PowerUpsManager::Instance()->IsPowerUpV2Locked(entry.Type);
    });
}

Ref<Sprite> PowerUpView::GetSpriteForType(PowerUpType type) const {
    for (const PowerUpSprite& entry : _powerUpSprites)
        if (entry.Type == type) return entry.Icon;
    return _powerUpSprites.empty() ? nullptr : _powerUpSprites.front().Icon;
}

float PowerUpView::GetDuration() const {
    if (_isSharkIntroPending) return SharkIntroSeconds();
    return _isGaugeShown ? 0 : _durationRoulette;
}

float PowerUpView::EffectDelay() { return Registered() ? Registered()->GetDuration() : 0; }
float PowerUpView::HybridMetaEffectDelay() {
    return FeatureManager::IsOn(&FeatureConfiguration::HybridMeta) ? EffectDelay() : 0;
}

// The run display.

void PowerUpView::SetPowerUpSprite(PowerUpType type, float seconds) {
    _durationOfPowerup = seconds;
    _pendingPowerUpType = type;
    isAssigned = false;
    _viewGroupScaleHandle.Cancel();
    Root().SetActive(true);
    if (_isGaugeShown) {  // its roulette ran when it filled
        _isPowerUpRunning = true;
        _pendingFillFrom.reset();
        slide.SlideGaugeIn(true);
        SetGaugeLook(GaugeLook::Running);
        SetBar(0);
        if (!TryStartSharkIntro()) StartPowerUp();
        return;
    }
    _coversRank = true;
    _rankGroup->SetActive(false);
    _powerUpBg->SetActive(false);
    Root().SetLocalScale({});
    _viewGroupScaleHandle = PartMotions::Scale(&Root(), 0, 1, _scaleUpDuration).Start();
    SetBar(1);
    SpinRoulette(&PowerUpView::StartPowerUp);
}

void PowerUpView::SpinRoulette(void (PowerUpView::*end)()) {
    OnAnimationStart.Raise();
    PlayRoulette();
    roulette.Cancel();
    roulette = After(
        _durationRoulette, *this, [=, this] { (this->*end)(); }, TweenClock::Physics);
}

void PowerUpView::PlayRoulette() {
    changeCurrTime = 0;
    if (_unlockedPowerUpSprites.empty()) return Icon().SetSprite(_gaugeUnknownSprite);
    startingIndex = (startingIndex + 1) % _unlockedPowerUpSprites.size();
    Icon().SetSprite(_unlockedPowerUpSprites[startingIndex].Icon);
    HapticManager::Apply(HapticEvent::ButtonUI);
    SoundEffect::Play_RouletteClick();
}

void PowerUpView::TickRoulette() {
    if (!roulette.IsActive()) return;
    if (changeCurrTime >= _scaleUpDuration + _scaleDownDuration) {
        PlayRoulette();
        _viewGroupScaleHandle.Cancel();
        _viewGroupScaleHandle =
            Sequence()
                .Append(PartMotions::Scale(&Root(), 1, ICON_SCALE_UP_MULTIPLIER, _scaleUpDuration))
                .Append(PartMotions::Scale(&Root(), ICON_SCALE_UP_MULTIPLIER, 1, _scaleDownDuration))
                .Link(Root())
                .Start();
    }
    changeCurrTime += Time::Delta();
}

void PowerUpView::StartPowerUp() {
    if (std::exchange(isAssigned, true)) return;
    roulette.Cancel();
    HapticManager::Apply(HapticEvent::BoosterPickUp);
    if (!tierBar.IsSharkSticker()) Icon().SetSprite(GetSpriteForType(_pendingPowerUpType));
    _viewGroupScaleHandle.Cancel();
    _viewGroupScaleHandle = PartMotions::Scale(&Root(), Root().LocalScale().x, 1, _scaleDownDuration).Start();
    popMotions.Kill();
    popMotions.Track(PartMotions::Scale(&Icon().Owner(), 1, ICON_SCALE_UP_MULTIPLIER, _scaleUpDuration).Start());
    _powerUpBg->SetActive(true);
    _powerUpBg->SetLocalScale({});
    popMotions.Track(PartMotions::Scale(_powerUpBg, 0, 1, _scaleUpDuration).Start());
    DrainBar(1, _durationOfPowerup);
}

void PowerUpView::SetBar(float fill) { GaugeProgressBar().ShowProgress(fill); }

void PowerUpView::DrainBar(float from, float seconds) {
    constexpr float Shortest = 0.001f;  // without any time the bar would never tell its end
    _powerUpBarEndTime = Time::PhysicsNow() + seconds;
    GaugeProgressBar().SetProgress([this] { StopPowerUp(); }, from, 0, Max(seconds, Shortest), TweenClock::Physics);
}

// The bar doesn't jump up: it drains more slowly.
void PowerUpView::OnSharkExtended(float seconds) {
    if (_isPowerUpRunning && isAssigned && _pendingPowerUpType == PowerUpType::Shark)
        DrainBar(GaugeProgressBar().FillAmount(), float(Max(0, _powerUpBarEndTime - Time::PhysicsNow())) + seconds);
}

void PowerUpView::StopPowerUp() {
    EndSharkIntro();
    GaugeProgressBar().Kill();
    PowerUpsManager::Instance()->ReleasePowerUp();
    roulette.Cancel();
    _isPowerUpRunning = false;
    if (std::exchange(_coversRank, false) && GameManager::GameStarted()) _rankGroup->SetActive(true);
    if (_isGaugeShown) return GameManager::GameStarted() ? ShowGaugeIdle(true) : HideGauge();
    const Ref<SceneObject> root = &Root();
    _viewGroupScaleHandle.Cancel();
    _viewGroupScaleHandle = PartMotions::Scale(root, root->LocalScale().x, 0, _scaleUpDuration)
                                .OnComplete([=] { root->SetActive(false); })
                                .Start();
}

// A fall ends the effect, so its display ends too and the next one may come after a revival.
void PowerUpView::OnRiderLost() {
    EndGaugeFtue(false);
    if (_isPowerUpRunning || PowerUpsManager::Instance()->isPowerupCollected) StopPowerUp();
}

void PowerUpView::OnPowerUpInterrupted() {
    if (_isGaugeAwayForFinish) return;
    StopPowerUp();
    if (_isGaugeShown) HideGauge();
}

void PowerUpView::OnFinishJumpStart() {
    EndGaugeFtue(false);
    if (!_isGaugeShown) return;
    OnPowerUpInterrupted();
    _isGaugeAwayForFinish = true;
}

}  // namespace flumeway
