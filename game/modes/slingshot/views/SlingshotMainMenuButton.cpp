#include "game/modes/slingshot/views/SlingshotMainMenuButton.h"

#include "engine/interface/RectTransform.h"
#include "game/foundation/data/DateTimeUtility.h"
#include "game/foundation/texts/Translator.h"
#include "game/meta/cups/seasons/SeasonalSpriteBinder.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/ui/ShowPart.h"
#include "game/ui/UITooltip.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotMainMenuButton, _ticketsAmountText, _playIndicator, _labelText, _labelTranslator,
       _comingSoonTooltipAnchor, _grayedOutBackgroundSprite, _activeBackgroundSprite, _widgetBackground,
       _backgroundShinyEffect)
METHODS(SlingshotMainMenuButton, OnSlingshotModeButtonClicked)

void SlingshotMainMenuButton::OnStart() {
    CurrencyManager::Instance()->CurrencyBalanceChanged.Add(this, &SlingshotMainMenuButton::OnBalanceChanged);
    _isStarted = true;
    StartRoutine(RefreshLoop());
}

void SlingshotMainMenuButton::OnEnable() {
    if (_isStarted) StartRoutine(RefreshLoop());
}

Routine SlingshotMainMenuButton::RefreshLoop() {
    constexpr float REFRESH_INTERVAL_MS = 1000;
    for (;;) {
        UpdateButton();
        co_await Seconds(REFRESH_INTERVAL_MS / 1000);
    }
}

void SlingshotMainMenuButton::OnBalanceChanged(CurrencyType type, int, Ref<SceneObject>) {
    if (type == CurrencyType::SlingshotTicket && IsActiveAndEnabled()) UpdateButton();
}

void SlingshotMainMenuButton::UpdateButton() {
    const Ref<SlingshotModeManager> mode = SlingshotModeManager::Registered();
    ShowPart(_widgetBackground, mode && mode->IsModeEnabled());
    if (!mode) return;
    mode->ApplyPendingEventReset();
    const bool isOnCooldown = mode->IsEventOnCooldown();
    const int tickets = CurrencyManager::Instance()->GetBalance(CurrencyType::SlingshotTicket);
    _ticketsAmountText->SetText(std::to_string(tickets));
    ShowPart(_playIndicator, !isOnCooldown && tickets > 0);
    UpdateBackground(isOnCooldown);
    _labelTranslator->SetEnabled(!isOnCooldown);
    if (isOnCooldown)
        _labelText->SetText(DateTimeUtility::FormatTimeSpan(mode->EventCooldownRemaining(),
                                                            DateTimeUtility::TimeFormat::TwoLargestDenominations));
    else _labelTranslator->Translate();
}

void SlingshotMainMenuButton::UpdateBackground(bool isOnCooldown) {
    const Ref<SeasonalSpriteBinder> binder = _widgetBackground->GetComponent<SeasonalSpriteBinder>();
    const bool isBack = std::exchange(_wasOnCooldown, isOnCooldown) && !isOnCooldown;
    if (isOnCooldown) _widgetBackground->SetSprite(_grayedOutBackgroundSprite);
    else if (!binder || isBack) _widgetBackground->SetSprite(_activeBackgroundSprite);
    if (binder && isBack) binder->Refresh();
    if (_backgroundShinyEffect) _backgroundShinyEffect->SetEnabled(!isOnCooldown);
}

void SlingshotMainMenuButton::OnSlingshotModeButtonClicked() {
    constexpr Vector2 COMING_SOON_TOOLTIP_OFFSET{0, 90};
    SlingshotModeManager& mode = *SlingshotModeManager::Instance();
    UITooltip& tooltip = *UITooltip::Instance();
    if (!mode.IsEventOnCooldown()) mode.StartButtonClicked();
    else if (!tooltip.IsShowing())
        tooltip.ShowTooltip(Translate("COMING_SOON"),
                            _comingSoonTooltipAnchor ? _comingSoonTooltipAnchor : Ref(RectTransform::Of(Owner())),
                            COMING_SOON_TOOLTIP_OFFSET);
}

}  // namespace flumeway
