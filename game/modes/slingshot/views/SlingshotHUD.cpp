#include "game/modes/slingshot/views/SlingshotHUD.h"

#include "engine/interface/RectTransform.h"
#include "game/foundation/interface/FormatUtils.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/foundation/texts/Translate.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/modes/slingshot/SlingshotCurrency.h"
#include "game/modes/slingshot/views/SlingshotEndPopup.h"
#include "game/modes/slingshot/views/SlingshotEventInfoPopup.h"
#include "game/modes/slingshot/views/SlingshotStatsCard.h"
#include "game/ui/ShowPart.h"
#include "game/ui/hud/ProgressBarView.h"
#include "game/ui/loading/LoadingView.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotHUD, _overlay, _backButton, _infoButton, velocityCard, heightCard, scoreMultiplierCard, _distanceText,
       _distancePanel, _statsPanel, verticalPlayerDistanceProgressTracker, _celebrationFX, _ftueObjectiveIndicator,
       _ftueUpgradeIndicator, _ftueUpgradeHands, _upgradeHandOffset, _slingshotEndPopup)
METHODS(SlingshotHUD, OnBackButtonClicked, OnInfoButtonClicked)

void SlingshotHUD::PreOpen() {
    UIScreen::PreOpen();
    ShowPart(_distancePanel, false);
    verticalPlayerDistanceProgressTracker->StopTracking();
}

void SlingshotHUD::Initialize() {
    if (std::exchange(_initialized, true)) return;
    SlingshotStatsManager& stats = SlingshotModeManager::Instance()->Stats();
    velocityCard->Setup(stats.Velocity);
    heightCard->Setup(stats.Height);
    scoreMultiplierCard->Setup(stats.ScoreMultiplier);
    if (SlingshotCurrency::IsNewActive()) scoreMultiplierCard->ApplySlingCoinStatIcon();
    for (const Ref<SlingshotStatsCard>& card : Cards()) card->onUpgraded.Add(this, &SlingshotHUD::DismissUpgradeFtue);
    LoadingView::Instance()->Closed.Add(this, &SlingshotHUD::RefreshDistancePanel);
}

void SlingshotHUD::Open(SlingshotPhase phase, Action onClose, Action onRestart) {
    Unsubscribe();
    _slingshotEndPopup->Setup(std::move(onRestart));
    _onClosed = std::move(onClose);
    OnSlingshotModeUpdated(phase);
    if (phase == SlingshotPhase::Disabled) return;
    RefreshAvailability();
    SlingshotModeManager& mode = *SlingshotModeManager::Instance();
    mode.OnPhaseChanged.Add(this, &SlingshotHUD::OnSlingshotModeUpdated);
    mode.Stats().OnStatsUpdated.Add(this, &SlingshotHUD::RefreshAvailability);
    mode.Ftue().onStepChanged.Add(this, &SlingshotHUD::OnFtueStepChanged);
}

void SlingshotHUD::Unsubscribe() {
    const Ref<SlingshotModeManager> mode = SlingshotModeManager::Registered();
    if (!mode) return;
    mode->OnPhaseChanged.Remove(this, &SlingshotHUD::OnSlingshotModeUpdated);
    mode->Stats().OnStatsUpdated.Remove(this, &SlingshotHUD::RefreshAvailability);
    mode->Ftue().onStepChanged.Remove(this, &SlingshotHUD::OnFtueStepChanged);
}

void SlingshotHUD::EnterFlight() {
    Unsubscribe();
    RefreshView(SlingshotPhase::Flying);
}

void SlingshotHUD::Close(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Close(useTransition, std::move(transitionParams));
    Unsubscribe();
    _currentPhase = SlingshotPhase::Disabled;
    _ftueMotions.Kill();
    _slingshotEndPopup->OnClosed();
}

void SlingshotHUD::HideEndPopup() {
    _slingshotEndPopup->Hide();
    ShowPart(_backButton, false);
}

void SlingshotHUD::OnBackButtonClicked() {
    if (_currentPhase == SlingshotPhase::Landed) _slingshotEndPopup->TryClose(_onClosed);
    else if (_onClosed) _onClosed();
}

void SlingshotHUD::OnInfoButtonClicked() { SlingshotEventInfoPopup::OpenAsync(); }

void SlingshotHUD::OnSlingshotModeUpdated(SlingshotPhase phase) {
    if (phase == SlingshotPhase::Disabled) return Close(true);
    Initialize();
    RefreshView(phase);
}

void SlingshotHUD::OnFtueStepChanged() {
    if (_currentPhase == SlingshotPhase::Idle) RefreshView(_currentPhase);
}

void SlingshotHUD::RefreshView(SlingshotPhase phase) {
    _currentPhase = phase;
    SlingshotModeManager& mode = *SlingshotModeManager::Instance();
    const bool isIdle = phase == SlingshotPhase::Idle, hasLanded = phase == SlingshotPhase::Landed;
    const bool isFull = isIdle && mode.Ftue().isFullHud();
    ShowPart(_overlay, hasLanded);
    RefreshDistancePanel();
    RefreshCards(isFull);
    ShowPart(_celebrationFX, hasLanded && mode.IsCurrentObjectiveReached());
    const bool canShoot = CurrencyManager::Instance()->IsEnoughBalance(CurrencyType::SlingshotTicket, 1);
    ShowPart(_backButton, isFull || (isIdle && !canShoot));
    ShowPart(_infoButton, (isIdle || hasLanded) && SlingshotEventReward::IsEventActive());
    if (isFull || hasLanded) CurrencyHUD::Instance()->Show(CurrencyHUD::Layout::Slingshot, false);
    else CurrencyHUD::Instance()->Hide();
    if (hasLanded)
        _slingshotEndPopup->Show(
            [this] { ShowPart(_backButton, !SlingshotModeManager::Instance()->Ftue().isExitHidden()); });
    else _slingshotEndPopup->Hide();
    RefreshFtuePanel();
}

void SlingshotHUD::RefreshDistancePanel() {
    const bool isIdle = _currentPhase == SlingshotPhase::Idle;
    if (isIdle) _distanceText->SetText(GoalText());
    ShowPart(_distancePanel, isIdle && !LoadingView::Instance()->IsCovering());
}

std::string SlingshotHUD::GoalText() {
    const SlingshotDifficultyManager& progress = SlingshotModeManager::Instance()->Difficulty();
    switch (progress.CurrentObjective()) {
        case SlingshotObjective::ReachDistance:
            return Translate("SLINGSHOT_REACH_X",
                             FormatUtils::FormatDistance(float(progress.CurrentObjectiveDistance())));
        case SlingshotObjective::BeatOpponents:
            return Translate("SLINGSHOT_BEST_X", FormatUtils::FormatPosition(progress.BestPosition()));
        case SlingshotObjective::ReachPool:
            return SlingshotLocalization::Localize(SlingshotLocalizationKey::SLINGSHOT_REACH_POOL);
        default: return FormatUtils::FormatDistance(progress.BestDistance.Value());
    }
}

void SlingshotHUD::RefreshCards(bool areShown) {
    constexpr float CARD_POP_DURATION = 0.3f, CARD_POP_STAGGER = 0.12f;
    ShowPart(_statsPanel, areShown);
    if (std::exchange(areCardsShown, areShown) == areShown) return;
    _cardMotions.Complete();
    if (!areShown || !SlingshotModeManager::RemoteConfig().HasNewSlingshotFtue) return;
    float delay = 0;
    for (const Ref<SlingshotStatsCard>& card : Cards()) {
        card->Owner().SetLocalScale({});
        _cardMotions.Track(Tween(Vector3(), Vector3::One(), CARD_POP_DURATION,
                                 [card](Vector3 size) { card->Owner().SetLocalScale(size); })
                               .Ease(Ease::OutBack)
                               .Delay(delay)
                               .Link(card)
                               .Start());
        delay += CARD_POP_STAGGER;
    }
}

void SlingshotHUD::RefreshAvailability() {
    for (const Ref<SlingshotStatsCard>& card : Cards()) card->RefreshAvailability();
}

// Hints for a new player.

void SlingshotHUD::RefreshFtuePanel() {
    constexpr float FTUE_FADE_DURATION = 0.5f, FTUE_FADE_DELAY = 0.5f;
    const SlingshotFtueController& ftue = SlingshotModeManager::Instance()->Ftue();
    const bool isIdle = _currentPhase == SlingshotPhase::Idle;
    if (!ftue.isUpgradeStep()) _isUpgradeFtueDismissed = false;
    _ftueMotions.Kill();
    const auto show = [&](Ref<CanvasGroup> hint, bool isShown) {
        ShowPart(hint, isShown);
        hint->alpha = 0;
        if (isShown)
            _ftueMotions.Track(Tween(0.0f, 1.0f, FTUE_FADE_DURATION, [hint](float alpha) { hint->alpha = alpha; })
                                   .Delay(FTUE_FADE_DELAY)
                                   .Link(hint)
                                   .Start());
    };
    show(_ftueObjectiveIndicator, isIdle && ftue.isLaunchStep());
    show(_ftueUpgradeIndicator, isIdle && ftue.isUpgradeStep() && !_isUpgradeFtueDismissed);
    if (_ftueUpgradeIndicator->Owner().IsActive()) BobHands();
}

// Only a pull that begins on the rider counts.
void SlingshotHUD::OnFrame() {
    const Ref<SlingshotController> launcher = SlingshotModeManager::Instance()->Launcher();
    if (launcher && _ftueObjectiveIndicator->Owner().IsActive())
        _ftueObjectiveIndicator->Owner().SetPosition(Vector3(launcher->SpawnOnScreen()));
}

void SlingshotHUD::BobHands() {
    constexpr float HAND_BOB_DISTANCE = 30, HAND_BOB_DURATION = 0.5f;
    for (size_t i = 0; i < Min(_ftueUpgradeHands.size(), Cards().size()); ++i) {
        const Part hand = _ftueUpgradeHands[i];
        const SceneObject& card = Cards()[i]->Owner();
        const Rect rect = RectTransform::Of(card)->GetRect();
        const Vector3 top = card.Parent()->ToWorld(card.LocalPosition() + Vector3(rect.Center().x, rect.Top()));
        const Vector3 from = hand->Parent()->ToLocal(top) + Vector3(_upgradeHandOffset);
        _ftueMotions.Track(Tween(from, from + Vector3::Down() * HAND_BOB_DISTANCE, HAND_BOB_DURATION,
                                 [hand](Vector3 place) { hand->SetLocalPosition(place); })
                               .Ease(Ease::InOutSine)
                               .Loops(-1, LoopType::Yoyo)
                               .Link(hand)
                               .Start());
    }
}

void SlingshotHUD::DismissUpgradeFtue() {
    constexpr float FTUE_DISMISS_DURATION = 0.2f;
    if (!SlingshotModeManager::Instance()->Ftue().isUpgradeStep() || std::exchange(_isUpgradeFtueDismissed, true))
        return;
    _ftueMotions.Kill();
    const Ref<CanvasGroup> hint = _ftueUpgradeIndicator;
    _ftueMotions.Track(Tween(hint->alpha, 0.0f, FTUE_DISMISS_DURATION, [hint](float alpha) { hint->alpha = alpha; })
                           .OnComplete([hint] { ShowPart(hint, false); })
                           .Link(hint)
                           .Start());
}

}  // namespace flumeway
