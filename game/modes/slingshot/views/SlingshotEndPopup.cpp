/*
 * Presents the result of a shot, counts up its reward and leads on to the next one. Show fills in
 * the popup, lets pool rewards and the event explanation go first, and then plays the opening
 * sequence. From there the player either watches a video that multiplies the reward or presses
 * restart, perhaps with an ad between. The state decides which of these may still act, so that the
 * reward is paid once and the way on is taken once, and the motions group holds the delays and
 * sequences so that closing can stop them together.
 */
#include "game/modes/slingshot/views/SlingshotEndPopup.h"

#include "engine/core/FormatCulture.h"
#include "game/foundation/interface/FormatUtils.h"
#include "game/foundation/motion/Vibration.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/meter/RVMeterController.h"
#include "game/modes/slingshot/SlingshotCurrency.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/modes/slingshot/views/SlingshotEventInfoPopup.h"
#include "game/modes/slingshot/views/SlingshotPoolRewardsView.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/ShowPart.h"
#include "game/ui/hud/ProgressBarView.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotEndPopup, _slingshotEndUI, _slingshotRewardUI, _popupBackground, _popupBaseReachedSprite,
       _popupBaseFailSprite, _popupPoolReachedHeader, _popupPoolMissedHeader, _poolReachedIcon, _chestClosedIcon,
       _chestOpenIcon, _popupDistanceText, _positionText, _objectiveBar, _percentageBubble, _coinRewardIcon, _scoreText,
       _multiplierText, _multiplierPanel, _newBestPanel, _newBestText, _rvMeterController, _rvButton,
       _rvButtonCurrencyIcon, _doubleSlingCoinIcon, _rvMeterText, _endButtonsPanel, _restartButton, _restartButtonText)
METHODS(SlingshotEndPopup, OnRVMeterButtonClicked, OnRestartButtonClicked)

namespace {

constexpr float CLOSE_CALLBACK_DELAY = 1.5f;  // seconds in which the coins fly

// Shows at most one decimal, with the mark of the current culture: 2 stays 2, and 1.5 keeps its
// half.
std::string Times(float factor) {
    return SlingshotLocalization::LocalizeFormatted(SlingshotLocalizationKey::SLINGSHOT_MULTIPLIER_X,
                                                    FormatFor(Culture::Current(), "{0:0.#}", factor));
}

SlingshotRunReward& RunReward() { return SlingshotModeManager::Instance()->RunReward(); }

// The shot that ends the event pays coins that are taken back with it: those are no price for a video.
bool OffersVideo() {
    const SlingshotModeManager& mode = *SlingshotModeManager::Instance();
    return mode.ActiveConfig()->EnableRVMeter && !(SlingshotCurrency::IsNewActive() && mode.IsEventCompletionPending());
}

}  // namespace

void SlingshotEndPopup::Show(Action onComplete) {
    // An open popup is left as it is, and the caller is answered at once.
    if (Owner().IsActive()) return onComplete();
    Owner().SetActive(true);
    state = State::Open;
    SetupPopup();
    SetupPopupButtons();
    _rvMeterController->OnMultiplierChanged.Add(this, &SlingshotEndPopup::OnRVMeterMultiplierChanged);
    const std::vector<SlingshotPoolReward> rewards = SlingshotModeManager::Instance()->ConsumePendingPoolRewards();
    ShowPart(_slingshotEndUI, rewards.empty());
    // May run much later, after the rewards and the explanation have been closed. By then the
    // popup can be gone or hidden, so it holds a Ref and checks it; in that case nothing plays and
    // onComplete is not called.
    const Action count = [self = Ref(this), onComplete] {
        if (!self || !self->Owner().IsActiveInTree()) return;
        ShowPart(self->_slingshotEndUI, true);
        self->PlayPopupOpeningSequence(onComplete);
    };
    if (rewards.empty()) return ExplainEvent(count);
    _slingshotRewardUI->Show(rewards, [count] { ExplainEvent(count); });
}

void SlingshotEndPopup::Hide() {
    OnClosed();
    Owner().SetActive(false);
}

void SlingshotEndPopup::OnClosed() {
    // Also stops a requested video and a delayed callback from TryClose, as both are tracked in
    // this group.
    motions.Kill();
    _slingshotRewardUI->Hide();
    _rvMeterController->Pause();
    // Pairs with the Add in Show, so that reopening doesn't subscribe twice.
    _rvMeterController->OnMultiplierChanged.Remove(this, &SlingshotEndPopup::OnRVMeterMultiplierChanged);
}

// Once, before the buttons that lead on are there.
void SlingshotEndPopup::ExplainEvent(const Action& then) {
    if (SlingshotModeManager::Instance()->ConsumePendingEventInfo()) SlingshotEventInfoPopup::OpenAsync(then);
    else then();
}

void SlingshotEndPopup::SetupPopup() {
    using enum SlingshotLocalizationKey;
    SlingshotModeManager& mode = *SlingshotModeManager::Instance();
    const bool isReached = mode.IsCurrentObjectiveReached(),
               wantsPool = mode.CurrentObjective() == SlingshotObjective::ReachPool;
    if (SlingshotCurrency::IsNewActive()) {
        if (const CurrencyView* const view = CurrencyManager::Instance()->GetView(CurrencyType::SlingCoin))
            _coinRewardIcon->SetSprite(view->Icon);
        _rvButtonCurrencyIcon->SetSprite(_doubleSlingCoinIcon);
        ShowPart(_percentageBubble, !isReached);
        _poolReachedIcon->SetSprite(isReached ? _chestOpenIcon : _chestClosedIcon);
    }
    ShowPart(_popupPoolReachedHeader, wantsPool && isReached);
    ShowPart(_popupPoolMissedHeader, wantsPool && !isReached);
    _popupBackground->SetSprite(isReached ? _popupBaseReachedSprite : _popupBaseFailSprite);

    _popupDistanceText->SetText(SlingshotLocalization::LocalizeFormatted(
        SLINGSHOT_DISTANCE_X, FormatUtils::FormatDistance(mode.CurrentDistance())));
    ShowPart(_positionText, mode.NumBots() > 0);
    _positionText->SetText(FormatUtils::FormatPosition(mode.CurrentRacePosition()));
    ShowPart(_objectiveBar, wantsPool);  // nothing else is tracked
    _objectiveBar->SetCompletion(mode.CurrentObjectiveCompletionPercentage());

    const int way = RoundToInt(mode.CurrentDistance()), gold = mode.CollectedGold();  // as they are paid
    _scoreText->SetAlpha(0);
    // The gold is added only if there is some: 120 and 15 read as 120 + 15, 120 and 0 as 120.
    _scoreText->SetText(FormatUtils::FormatAmount(way) + (gold >= 1 ? " + " + FormatUtils::FormatAmount(gold) : ""));
    _multiplierText->SetText(Times(mode.Stats().ScoreMultiplier.Value()));
    ShowPart(_newBestPanel, mode.NewBestBonus() > 1);
    _newBestText->SetText(Localization::GetTranslation("SLINGSHOT_NEW_BEST") + " " + Times(mode.NewBestBonus()));
    // At least 1, so that the button shows the plain reward and not zero when the meter has no
    // multiplier yet.
    OnRVMeterMultiplierChanged(Max(_rvMeterController->CurrentMultiplier(), 1));
    // The end of the event goes before the result: the button then says continue whether or not
    // the objective was reached.
    _restartButtonText->SetText(SlingshotLocalization::Localize(mode.IsEventCompletionPending() ? CONTINUE
                                                                : isReached                     ? SLINGSHOT_NEXT_LEVEL
                                                                                                : NO_THANKS));
}

void SlingshotEndPopup::SetupPopupButtons() {
    _endButtonsPanel->alpha = 0;
    // Hidden until the opening sequence brings it in, and made clickable again because TryClose
    // switches it off.
    ShowPart(_restartButton, false);
    _restartButton->SetInteractable(true);
    ShowPart(_rvMeterController, OffersVideo());
    ShowPart(_rvButton, OffersVideo());
    SetMeterRunning(false);
}

// The multiplier flies into the score, which counts up to the reward.
void SlingshotEndPopup::PlayPopupOpeningSequence(Action onComplete) {
    constexpr float SCORE_FADE_DURATION = 0.1f, MULTIPLIER_POP_SCALE = 1.5f, MULTIPLIER_ANIM_DURATION = 0.35f;
    constexpr float SEQUENCE_INTERVAL_SHORT = 0.1f, COIN_COUNT_DURATION = 0.5f, RV_METER_DELAY = 1.5f;
    constexpr float END_BUTTONS_FADE_DURATION = 0.5f, MultiplierBelowScore = 300;
    const SlingshotModeManager& mode = *SlingshotModeManager::Instance();
    // Rounded like the text set in SetupPopup, so the count starts from the sum that is on show.
    const auto startValue = float(RoundToInt(mode.CurrentDistance()) + mode.CollectedGold());
    const auto resize = [this](float size) { _multiplierPanel->SetLocalScale(Vector3::One() * size); };
    // Places the panel the given way below the score, converted into its parent's space. Running
    // the way from 300 to 0 makes it fly into the score.
    const auto lower = [this](float way) {
        _multiplierPanel->SetLocalPosition(_multiplierPanel->Parent()->ToLocal(_scoreText->Owner().Position()) +
                                           Vector3::Down() * way);
    };
    resize(1);
    lower(MultiplierBelowScore);
    motions.Kill();
    // The steps up to the end of the count take 0.1 + 0.35 + 0.1 + 0.35 + 0.1 + 0.5 = 1.5 seconds;
    // the joined shrinking runs beside the flight and adds nothing. With a video on offer the
    // meter then runs for 1.5 seconds before the restart button appears, otherwise the button
    // comes at once. The last fade takes another 0.5.
    motions.Track(
        Sequence()
            .Append(Tween(0.0f, 1.0f, SCORE_FADE_DURATION, [this](float alpha) { _scoreText->SetAlpha(alpha); }))
            .Append(Tween(1.0f, MULTIPLIER_POP_SCALE, MULTIPLIER_ANIM_DURATION, resize).Ease(Ease::OutBack))
            .Interval(SEQUENCE_INTERVAL_SHORT)
            .Append(Tween(MultiplierBelowScore, 0.0f, MULTIPLIER_ANIM_DURATION, lower).Ease(Ease::OutBack))
            .Join(Tween(MULTIPLIER_POP_SCALE, 0.0f, MULTIPLIER_ANIM_DURATION, resize).Ease(Ease::OutBack))
            .Interval(SEQUENCE_INTERVAL_SHORT)
            .Append(Tween(startValue, float(RunReward().Amount()), COIN_COUNT_DURATION,
                          [this](float value) { _scoreText->SetText(FormatUtils::FormatAmount(int(value))); }))
            .Call([this] { SetMeterRunning(OffersVideo()); })
            .Interval(OffersVideo() ? RV_METER_DELAY : 0)
            .Call([this] { ShowPart(_restartButton, true); })
            .Append(
                Tween(0.0f, 1.0f, END_BUTTONS_FADE_DURATION, [this](float alpha) { _endButtonsPanel->alpha = alpha; }))
            .OnComplete(std::move(onComplete))
            .Link(*this)
            .Start());
}

// The video.

void SlingshotEndPopup::SetMeterRunning(bool isRunning) {
    _rvButton->SetInteractable(isRunning);
    if (isRunning) _rvMeterController->ResumeMovement();
    else _rvMeterController->Pause();
}

void SlingshotEndPopup::OnRVMeterMultiplierChanged(int multiplier) {
    // The whole payout, not the extra: a reward of 250 at 3 shows 750.
    _rvMeterText->SetText(FormatUtils::FormatAmount(multiplier * RunReward().Amount()));
}

void SlingshotEndPopup::OnRVMeterButtonClicked() {
    constexpr float SecondsToSeeChoice = 1.5f;
    _rvButton->SetInteractable(false);
    _rvMeterController->PauseAndSelectCurrentMultiplier();
    // The handle is kept so that restart can still cancel the video during this delay. A reward
    // already paid starts none.
    if (RunReward().IsPending()) videoRequest = motions.Track(After(SecondsToSeeChoice, *this, [this] { ShowAd(); }));
}

void SlingshotEndPopup::ShowAd() {
    // Set before the ad is asked for, because the answer is judged by this state.
    state = State::InVideo;
    // What the video adds to the plain reward: 250 at 3 gives 500. It is worked out now, as the
    // answer may come when the popup has moved on.
    const int surplus = RunReward().Amount() * (_rvMeterController->CurrentMultiplier() - 1);
    const auto watched = [self = Ref(this), surplus](bool success) {
        // If the popup still waits, the normal path multiplies and pays. If it is gone or closing,
        // a successful video pays just the surplus.
        if (self && self->state == State::InVideo) self->OnRVWatched(success);
        else if (success) SlingshotRunReward::PayLateVideo(surplus);
    };
    // An ad that can't be shown is handled like one that failed, which gives the player the
    // buttons back.
    if (!AdsController::Instance()->ShowRewarded(watched, "slingshot_rv_meter_reward")) OnRVWatched(false);
}

void SlingshotEndPopup::OnRVWatched(bool success) {
    constexpr float RV_SEQUENCE_LEAD = 0.01f, RV_SCORE_SCALE = 0.5f, RV_SCORE_SCALE_DURATION = 0.5f,
                    RV_REWARD_INTERVAL = 0.1f;
    // Closing makes restart and TryClose return early, so neither can pay or lead on a second time
    // during the sequence.
    state = success ? State::Closing : State::Open;
    ShowPart(_restartButton, !success);
    if (!success) return SetMeterRunning(true);
    // Multiplied before GiveCurrency runs, so a single payment covers both the reward and the
    // surplus.
    RunReward().Multiply(_rvMeterController->CurrentMultiplier());
    // Ends what is left of the opening, which could otherwise bring the restart button back. The
    // new sequence reaches the restart callback after 0.01 + 0.5 + 0.1 + 1.5 = 2.11 seconds.
    motions.Kill();
    motions.Track(
        Sequence()
            .Interval(RV_SEQUENCE_LEAD)
            .Call([this] { Vibration::BumpScale(&_scoreText->Owner(), RV_SCORE_SCALE, RV_SCORE_SCALE_DURATION); })
            .Interval(RV_SCORE_SCALE_DURATION)
            .Call([this] { _scoreText->SetText(FormatUtils::FormatAmount(RunReward().Amount())); })
            .Interval(RV_REWARD_INTERVAL)
            .Call([this] { GiveCurrency(); })
            .Interval(CLOSE_CALLBACK_DELAY)
            .OnComplete(_onRestart)
            .Link(*this)
            .Start());
}

// The way on.

void SlingshotEndPopup::GiveCurrency() { RunReward().Pay(&_scoreText->Owner()); }

// Also out of a video: should it be gone without ever answering, the player goes on all the same.
void SlingshotEndPopup::TryClose(Action callback) {
    if (state == State::Closing) return;
    // Set first, so that a second call ends above and a late video answer takes the surplus path.
    state = State::Closing;
    videoRequest.Cancel();
    _restartButton->SetInteractable(false);
    SetMeterRunning(false);
    // With nothing left to pay there are no coins to wait for, and the callback runs at once.
    if (!RunReward().IsPending()) return callback();
    GiveCurrency();
    motions.Track(After(CLOSE_CALLBACK_DELAY, *this, std::move(callback)));
}

void SlingshotEndPopup::OnRestartButtonClicked() {
    if (state == State::Closing) return;
    SlingshotModeManager& mode = *SlingshotModeManager::Instance();
    const SlingshotRemoteConfig& remote = mode.RemoteConfig();
    // Either reason is enough: a reached objective with the remote switch on, or the cadence
    // tracker finding an ad due.
    const bool isAdDue =
        (mode.IsCurrentObjectiveReached() && remote.FsAfterNext) || mode.FsCadenceTracker().IsEligible(remote);
    if (!isAdDue) return TryClose(_onRestart);
    // A video still waiting out its delay must not open over the interstitial.
    videoRequest.Cancel();
    // Runs when the ad service calls back. The cadence is told first, then the popup closes; if
    // the popup has gone, neither happens.
    const auto goOn = [self = Ref(this)] {
        if (!self) return;
        SlingshotModeManager::Instance()->FsCadenceTracker().NotifyFsShown();
        self->TryClose(self->_onRestart);
    };
    AdsController::Instance()->ShowInterstitial(std::nullopt, goOn, false, AnalyticsController::SlingshotButtonPressed);
}

}  // namespace flumeway
