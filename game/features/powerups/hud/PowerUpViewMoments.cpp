// The gauge's tutorial, which waits for the first double tap; the shark's tutorial; and the shark's intro.
#include "game/features/powerups/hud/PowerUpView.h"

#include "engine/core/FormatCulture.h"
#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powertiers/PowerTiersText.h"
#include "game/features/powertiers/ui/SharkModeIntroView.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/notifications/NewNotificationView.h"

namespace flumeway {

using namespace engine;

bool PowerUpView::IsGaugeFtueDone() { return Preferences::GetInt(GAUGE_FTUE_DONE_KEY) == 1; }

float PowerUpView::SharkIntroSeconds() { return Max(0, PowerTiersRuntime::Config().SharkModeIntroSeconds); }

bool PowerUpView::IsSharkMomentShowing() {
    const Ref<PowerUpView> view = Registered();
    return view && (view->_isSharkIntroPending || view->_isSharkTutorial);
}

bool PowerUpView::TryBeginOverlay() {
    if (overlay.IsActive() || !GameManager::GameStarted() || Time::Scale() <= 0 || !IsActiveAndEnabled()) return false;
    // In slow motion neither would arrive.
    slide.SlideGaugeIn(false);
    if (const PowerTiersSession* const tiers = PowerTiersRuntime::ActiveSession())
        tierBar.RefreshTierSegments(_displayedGaugeFill = tiers->Gauge.Fill());
    overlay.BeginFtueOverlay(*FindAbove<Canvas>(), _newViewGroup->Owner());
    return true;
}

void PowerUpView::EndGaugeFtue(bool isCompleted) {
    if (!overlay.IsActive()) return;
    overlay.End();
    if (std::exchange(_isSharkTutorial, false)) {
        _sharkTutorialDone = nullptr;
        StopGaugePulse();
        _sharkModeIntro->HideMessage();
    } else if (isCompleted) {
        Preferences::SetInt(GAUGE_FTUE_DONE_KEY, 1);
        PlayerPrefsFlush::RequestFlush();
    }
}

SharkModeIntroView& PowerUpView::EnsureSharkModeIntro() {
    if (!_sharkModeIntro)
        _sharkModeIntro =
            &SharkModeIntroView::Create(*FindAbove<Canvas>(), {.rays = _raysObject->FindBelow<Image>(true)->GetSprite(),
                                                               .sparkle = _sharkModeSparkle,
                                                               .text = _activateTextRing->FindBelow<Label>(true)});
    return *_sharkModeIntro;
}

bool PowerUpView::TryStartSharkTutorial(std::function<void()> onDone) {
    const float seconds = PowerTiersRuntime::Config().SharkTutorialSeconds;
    if (!PowerTiersRuntime::IsSharkUpgradesRace() || seconds <= 0 || !TryBeginOverlay()) return false;
    _isSharkTutorial = true;
    _sharkTutorialRemaining = seconds;
    _sharkTutorialDone = std::move(onDone);
    StartGaugePulse();
    EnsureSharkModeIntro().ShowMessage(
        PowerTiersText::Localize(PowerTiersText::SharkTutorialTitleKey, PowerTiersText::SharkTutorialTitleFallback),
        PowerTiersText::Localize(PowerTiersText::SharkTutorialTextKey, PowerTiersText::SharkTutorialTextFallback));
    return true;
}

void PowerUpView::TickSharkTutorial() {
    constexpr float SharkTutorialMaxStep = 0.1f;  // a long frame doesn't skip it
    if (!_isSharkTutorial || Time::Scale() <= 0) return;
    _sharkTutorialRemaining -= Min(Time::UnscaledDelta(), SharkTutorialMaxStep);
    if (_sharkTutorialRemaining > 0) return;
    const std::function<void()> done = std::move(_sharkTutorialDone);
    EndGaugeFtue(true);
    done();
}

bool PowerUpView::TryStartSharkIntro() {
    constexpr float SharkIntroMessageScale = 0.5f;
    constexpr Color SharkSpeedFormTextColor{0.3f, 0.65f, 1}, SharkMegaFormTextColor{1, 0.82f, 0.25f};
    const float seconds = SharkIntroSeconds();
    if (!PowerTiersRuntime::IsSharkUpgradesRace() || _pendingPowerUpType != PowerUpType::Shark || seconds <= 0)
        return false;
    _isSharkIntroPending = true;
    SetBar(1);

    SharkModeIntroView::Show show{
        .from = &Icon().GetRectTransform(),
        .icon = GetGaugeIconSprite(),
        .text = PowerTiersText::Localize(PowerTiersText::SharkModeKey, PowerTiersText::SharkModeFallback),
        .seconds = seconds};
    if (const SharkForm form = PowerTiersRuntime::ActiveSession()->sharkForm; form != SharkForm::Starter) {
        show.text = ToUpper(PowerTiersText::GetSharkFormName(form));
        show.textColor = form == SharkForm::Speed ? SharkSpeedFormTextColor : SharkMegaFormTextColor;
    }
    const Ref<NewNotificationView> messages = FindAbove<Canvas>()->FindBelow<NewNotificationView>(true);
    if (messages &&
        PowerTiersRuntime::Instance()->Progress().Data.SharkTutorialDone) {  // only the first takes the whole screen
        show.at = messages->CentreArea();
        show.scale = SharkIntroMessageScale;
    }
    EnsureSharkModeIntro().Play(show, [self = Ref(this)] {
        if (self) self->SetGaugeIconAway(false);
    });
    SetGaugeIconAway(true);
    return true;
}

void PowerUpView::SetGaugeIconAway(bool isAway) {
    if (!_newPowerUpIcon) return;  // the screen is being destroyed
    _newPowerUpIcon->SetEnabled(!isAway);
    _newPowerUpIcon->Owner().Parent()->GetComponent<Graphic>()->SetEnabled(!isAway && !tierBar.IsSharkSticker());
    _raysObject->Owner().SetActive(!isAway && _isPowerUpRunning);
}

// The show ends by itself.
void PowerUpView::OnSharkIntroDone() {
    if (std::exchange(_isSharkIntroPending, false)) StartPowerUp();
}

void PowerUpView::CancelSharkIntro() {
    if (_isSharkIntroPending) StopPowerUp();
}

void PowerUpView::EndSharkIntro() {
    _isSharkIntroPending = false;
    if (_sharkModeIntro) _sharkModeIntro->Finish();
}

}  // namespace flumeway
