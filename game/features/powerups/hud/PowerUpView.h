// The powers on the race's screen, in one of three shapes:
//   roulette   over the place: after a pickup, icons spin, one stays, and a bar drains while it runs
//   gauge      peeks in as it charges; once full it shows what it holds and waits for a double tap
//   tier bar   the gauge as PowerTierBar makes it, with the shark at its end
// When the bar of a running power-up is empty, this view lets the manager take the next one. That decides about the
// race, so roulette and bar run in its steps.
//
// The .cpp files: the run display in the plain one, then Gauge, and Moments for the tutorials and the shark's intro.
#pragma once

#include "game/features/powerups/PowerUpGauge.h"
#include "game/features/powerups/PowerUpType.h"
#include "game/features/powerups/hud/FtueOverlay.h"
#include "game/features/powerups/hud/GaugeSlide.h"
#include "game/features/powerups/hud/PowerTierBar.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class GameplayNotification;
class SharkModeIntroView;
enum class NotificationType;

struct PowerUpSprite {
    PowerUpType Type{};
    engine::Ref<engine::Sprite> Icon;
    static const engine::FieldTable& Fields();
};

class PowerUpView : public SingletonMB<PowerUpView> {
    COMPONENT_TYPE(PowerUpView, SingletonMB<PowerUpView>)

public:
    static constexpr float ICON_SCALE_UP_MULTIPLIER = 1.15f;
    static constexpr std::string_view GAUGE_FTUE_DONE_KEY = "PowerUpGaugeFtueDone";

    // The roulette's parts, then the gauge's. Both roots rest at scale 1.
    engine::Ref<engine::RectTransform> _viewGroup;
    engine::Ref<engine::Image> _powerUpIcon;
    engine::Ref<ProgressBarView> _progressBarView;
    engine::Ref<engine::SceneObject> _powerUpBg;  // bursts out behind the icon that stays
    engine::Ref<engine::SceneObject> _rankGroup;  // that the roulette covers
    engine::Ref<engine::RectTransform> _newViewGroup;
    engine::Ref<engine::Image> _newPowerUpIcon;  // its parent is its backing
    engine::Ref<ProgressBarView> _newProgressBarView;
    engine::Ref<engine::RectTransform> _raysObject;
    engine::Ref<engine::RectTransform> _activateTextRing;  // with a Translator on it or below
    std::vector<PowerUpSprite> _powerUpSprites;
    engine::Ref<engine::Sprite> _gaugeUnknownSprite;
    engine::Ref<engine::Sprite> _sharkModeSparkle;

    float _durationRoulette = 3;  // seconds, as all durations
    float _scaleUpDuration = 0.1f;
    float _scaleDownDuration = 0.1f;
    float _gaugeFillDuration = 0.25f;
    float _gaugeChargingIconAlpha = 0.4f;
    float _gaugeReadyPulseScale = 1.1f;
    float _gaugeReadyPulseDuration = 0.4f;
    engine::Color _gaugeReadyBgColor{0.3f, 0.85f, 0.35f};
    float _gaugeSlideInDuration = 0.3f;  // these three until a message has set the rhythm
    float _gaugeSlideOutDuration = 0.3f;
    float _gaugePeekHoldDuration = 2.5f;
    float _gaugeHiddenMargin = 40;
    float _doubleTapMaxInterval = 0.35f;
    float _doubleTapMaxTapDuration = 0.25f;
    float _doubleTapMaxMoveScreenFraction = 0.04f;
    engine::Color _ftueDimColor{0, 0, 0, 0.7f};
    float _ftueTimeScale = 0.02f;
    float _ftueAirTimeScale = 0.1f;
    float _ftueCameraTimeScale = 0.3f;
    float _ftueDimFadeDuration = 0.25f;

    engine::Event<> OnAnimationStart;  // of a roulette

    static bool IsTierMode();
    static bool IsSharkModeBar();
    static bool IsGaugeMode();
    bool IsVisible() const { return _viewGroup->Owner().IsActive() || _newViewGroup->Owner().IsActive(); }

    // The messages that a tier was reached.
    static bool TryGetTierToastType(int tier, bool isSharkAuto, bool isGaugeFtueDone, NotificationType& type);
    static bool IsTierToastDue(NotificationType type, int tier, bool isSharkRunning);  // still, after it had to wait

    // Seconds that an effect waits after it was announced; 0 without a view. Some wait only with the hybrid meta.
    static float EffectDelay();
    static float HybridMetaEffectDelay();
    float GetDuration() const;

    void SetPowerUpSprite(PowerUpType type, float seconds);  // begins the display of a power-up
    void StopPowerUp();
    void RefreshGaugeVisibility();  // decides the shape anew
    bool IsAwaitingActivation() const { return _isAwaitingActivation; }
    // False: none lies across the top.
    bool TryGetSharkBarBottom(float& worldY) const { return tierBar.TryGetSharkBarBottom(worldY); }

    // Moments that stop the race's flow.
    static bool IsGaugeFtueDone();
    static float SharkIntroSeconds();
    static bool IsSharkMomentShowing();  // it takes the middle of the screen
    bool IsSharkIntroPending() const { return _isSharkIntroPending; }
    void OnSharkIntroDone();
    void CancelSharkIntro();
    bool TryStartSharkTutorial(std::function<void()> onDone);  // which doesn't come if it is interrupted
    bool IsSharkTutorialActive() const { return _isSharkTutorial; }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override { overlay.End(); }

private:
    engine::SceneObject& Root() const;
    engine::Image& Icon() const;
    ProgressBarView& GaugeProgressBar() const;
    engine::Ref<engine::Sprite> GetSpriteForType(PowerUpType type) const;
    void CheckUnlockedPowerUps();
    void SpinRoulette(void (PowerUpView::*end)());
    void PlayRoulette();
    void TickRoulette();
    void StartPowerUp();
    void DrainBar(float from, float seconds);
    void SetBar(float fill);
    void OnSharkExtended(float seconds);
    void OnPowerUpInterrupted();
    void OnRiderLost();
    void OnFinishJumpStart();

    enum class GaugeLook { Charging, Spinning, Ready, Running };
    void SetGaugeLook(GaugeLook look);
    void SetActivateTextKey();
    engine::Ref<engine::Sprite> GetGaugeIconSprite() const;
    void ShowGaugeIdle(bool animate);
    void HideGauge();
    void OnGaugeFillChanged(float fill);
    void PeekGauge();
    void FlushPendingFill();
    void OnGaugeFilled();
    void StartRoulettePreview();
    void FinishRoulettePreview();
    void StartGaugePulse();
    void StopGaugePulse();
    void TickDoubleTapActivation();
    void TryActivateRevealedPowerUp();
    void OnNotificationShown(engine::Ref<GameplayNotification> notification);
    engine::Ref<engine::Sprite> GetTierIconSprite() const;
    void TickTierFill();
    void OnTierChanged(int previous, int tier);
    static void ShowTierToast(int tier);

    bool TryBeginOverlay();
    void EndGaugeFtue(bool isCompleted);
    void TickSharkTutorial();
    bool TryStartSharkIntro();
    void EndSharkIntro();
    SharkModeIntroView& EnsureSharkModeIntro();
    void SetGaugeIconAway(bool isAway);

    // The run display.
    std::vector<PowerUpSprite> _unlockedPowerUpSprites;
    PowerUpType _pendingPowerUpType = PowerUpType::None;
    float _durationOfPowerup = 0;
    double _powerUpBarEndTime = 0;  // of the steps
    size_t startingIndex = 0;       // the roulette goes on where the last one stopped
    float changeCurrTime = 0;       // since its last icon
    engine::TweenHandle roulette;   // active while it spins
    bool _coversRank = false;
    bool isAssigned = false;  // the bar drains
    engine::TweenHandle _viewGroupScaleHandle;
    MotionGroup popMotions;

    // The gauge.
    GaugeSlide slide;
    PowerTierBar tierBar;
    DoubleTapDetector _doubleTap;
    bool _isGaugeShown = false;
    bool _isAwaitingActivation = false;
    bool _isPowerUpRunning = false;  // from the double tap on
    bool _isGaugeAwayForFinish = false;
    float _displayedGaugeFill = 0;
    std::optional<float> _pendingFillFrom;  // a rise waits until the gauge is in
    engine::Color _iconBgOriginalColor;
    std::string _activateDefaultKey;
    engine::TweenHandle _gaugePulseHandle;

    // The moments.
    FtueOverlay overlay;
    engine::Ref<SharkModeIntroView> _sharkModeIntro;
    bool _isSharkIntroPending = false;
    bool _isSharkTutorial = false;
    float _sharkTutorialRemaining = 0;  // unscaled seconds
    std::function<void()> _sharkTutorialDone;
};

}  // namespace flumeway
