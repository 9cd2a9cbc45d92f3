/*
 * Runs the tower from its first showing to its hiding: building, camera limits, avatar and the two
 * shows. Either show is a routine held in one handle, which Disable stops. The climb raises the
 * bar, gives the rewards that remain and announces the rank, one after another, with the player's
 * input off until the end. Camera focus, limits and culling all take the player's place from the
 * progress view, so moving the bar moves them too.
 */
#include "game/meta/missions/leagues/tower/LeaguesSceneView.h"

#include "engine/core/Time.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cups/showcase/PlayerAvatarView.h"
#include "game/meta/missions/leagues/LeagueUpOverlayPopup.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/missions/leagues/LeaguesScreen.h"
#include "game/meta/missions/leagues/tower/LeaguesProgressView.h"
#include "game/meta/missions/leagues/tower/ScrollCamera.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(LeaguesSceneView, _scrollCamera, _towerBuilder, _backgroundView, _progressView, _avatarView)

namespace {

Ref<LeaguesScreen> TowersScreen() { return UIManager::Instance()->GetScreen<LeaguesScreen>(); }

// Halves a duration when FasterAnimation is set.
float Paced(float seconds) { return LeaguesManager::Config().FasterAnimation ? seconds / 2 : seconds; }

// Ends when the condition no longer holds or the time is up, and the caller isn't told which.
// Unscaled time keeps the limit real even when game time is slowed or stopped.
Routine WaitWhile(bool (*holds)(), float longestSeconds) {
    for (float elapsed = 0; elapsed < longestSeconds && holds(); elapsed += Time::UnscaledDelta()) co_await NextFrame();
}

bool IsPackOpening() { return CardPackManager::Instance()->HasPendingOrActiveCardPackOpen(); }

}  // namespace

void LeaguesSceneView::Build() {
    constexpr float BackdropWidth = 300, BackdropMargin = 125;
    LeaguesConfiguration& configuration = LeaguesManager::Instance()->Configuration();
    _towerHeight = _towerBuilder->Build(configuration.Steps);
    _backgroundView->SetSize(BackdropWidth, _towerHeight + BackdropMargin);
    _progressView->Initialize(_towerHeight, configuration, _towerBuilder->Steps());
    // This follows the building, so that the steps, labels and models just made take the layer as
    // well.
    Owner().SetLayerOfTree(Owner().Layer());
    // The buttons are off while a finger is on the tower, so a drag can't press them. The screen
    // is looked up at each event and not held.
    _scrollCamera->Touched.AddOwned(
        this, [](bool isTouched) { TowersScreen()->ToggleBackButtonInteractibility(!isTouched); });
    _scrollCamera->Tapped.AddOwned(this, [] { TowersScreen()->Callback_OnBackButtonClicked(); });
}

void LeaguesSceneView::RefreshCameraBounds() {
    constexpr float CAMERA_MIN_X = -100, CAMERA_MAX_X = 100;
    _scrollCamera->SetMinCameraPosition(CAMERA_MIN_X, 0);
    // The upper limit leaves half a view below the tower's height: 200 with a half height of 60
    // gives 140. A tower lower than that would give a negative limit, so 0 is the least, equal to
    // the lower limit.
    _scrollCamera->SetMaxCameraPosition(
        CAMERA_MAX_X,
        Max(_towerHeight - _scrollCamera->GetVisibleHalfHeightAt(_progressView->GetProgressPosition()), 0.0f));
}

void LeaguesSceneView::Enable() {
    Owner().SetActive(true);
    // The height doubles as the mark of a finished build, so later visits reuse the tower. The
    // camera's limits need it and are set afterwards.
    if (_towerHeight == 0) Build();
    _scrollCamera->Enable();
    RefreshCameraBounds();
    SetPlayerInControl(true);
    CreateAvatar();
}

void LeaguesSceneView::CreateAvatar() {
    const Ref<CardManager> cards = CardManager::Instance();
    // The models are copied anew at each Enable, so a selection changed since the last visit
    // shows. Disable clears them.
    _avatarView->SetAvatar(&Copy(*cards->GetSelectedModel(CardType::Character), &_avatarView->Owner()));
    _avatarView->SetFloatie(&Copy(*cards->GetSelectedModel(CardType::Floatie), &_avatarView->Owner()));
}

void LeaguesSceneView::Disable() {
    show.Stop();
    // The tween has a handle of its own, and stopping the routine that waits on it would not be
    // enough to keep it from moving the bar.
    rising.Cancel();
    _scrollCamera->Disable();
    SetPlayerInControl(false);
    _avatarView->ClearAvatar();
    Owner().SetActive(false);
}

void LeaguesSceneView::SetPlayerInControl(bool value) {
    _scrollCamera->SetInputEnabled(value);
    if (const Ref<LeaguesScreen> screen = TowersScreen()) screen->ToggleBackButtonInteractibility(value);
}

void LeaguesSceneView::OnLateFrame() {
    constexpr float TallestLabel = 30;
    RefreshCameraBounds();  // the screen may change its shape
    // The view is widened by 30 at both ends, because labels are judged by their position and
    // would otherwise vanish while partly visible.
    const float middle = _scrollCamera->Position().y,
                reach = _scrollCamera->GetVisibleHalfHeightAt(_progressView->GetProgressPosition()) + TallestLabel;
    _progressView->ShowOnlyBetween(middle - reach, middle + reach);
}

void LeaguesSceneView::UpdateProgress() { _progressView->UpdateTotalProgress(); }
void LeaguesSceneView::ResetRewardViews() { _progressView->ResetRewardViews(); }
void LeaguesSceneView::ReFocusCamera(bool instant) {
    _scrollCamera->FocusOnPosition(_progressView->GetProgressPosition(), instant ? 0 : 1);
}

int LeaguesSceneView::GetCameraFocusStatus() const {
    constexpr float FOCUS_THRESHOLD_RATIO = 0.9f;
    const Vector3 point = _progressView->GetProgressPosition();
    const float above = point.y - _scrollCamera->Position().y;
    // The place counts as in view within nine tenths of the half height, a little before the edge.
    // With a half height of 50, a point 40 above the middle gives 0 and one 60 above gives -1.
    if (Abs(above) < FOCUS_THRESHOLD_RATIO * _scrollCamera->GetVisibleHalfHeightAt(point)) return 0;
    return above > 0 ? -1 : 1;
}

void LeaguesSceneView::ShowFirstTimeUserExperience() {
    show.Stop();
    show = StartRoutine(SweepFromTheTop());
}

Routine LeaguesSceneView::SweepFromTheTop() {
    constexpr float LookSeconds = 1.5f, SweepSeconds = 3;
    SetPlayerInControl(false);
    _scrollCamera->SetNormalizedPositionY(1);
    co_await Seconds(Paced(LookSeconds));
    _scrollCamera->FocusOnPosition(_progressView->GetProgressPosition(), Paced(SweepSeconds));
    // Control comes back one second after the sweep begins, not when it ends. This wait stays the
    // same with faster animations.
    co_await Seconds(1);
    SetPlayerInControl(true);
}

void LeaguesSceneView::StartStepCompletionSequence(StepList pendingSteps) {
    // Climb reads the first step without a check, so an empty list must not get through. While a
    // show is running the request is dropped, not queued.
    if (!pendingSteps.empty() && !show.IsRunning()) show = StartRoutine(Climb(std::move(pendingSteps)));
}

Routine LeaguesSceneView::Climb(StepList steps) {
    constexpr float START_OFFSET_PERCENTAGE = 0.2f, LOADING_TRANSITION_TIMEOUT = 3, Pause = 0.5f;
    SetPlayerInControl(false);
    const int balance = LeaguesManager::CurrentXpBalance();
    // The same balance means its climb has been seen, as after coming back from a pack. The bar
    // then stays put and only the rewards and ranks that are left are dealt with.
    const bool isSettled = balance == _settledXpBalance;
    // The climb starts a fifth of a step below the first pending one. For step 5 of 20 that is 4.8
    // / 20 = 0.24. If the step needs 100 experience and 500 in total, the count starts at 480.
    const float fromProgress =
        (float(steps.front()->Index) - START_OFFSET_PERCENTAGE) / float(_towerBuilder->Steps().size());
    const int fromXp =
        RoundToInt(float(steps.front()->TotalXpRequired) - START_OFFSET_PERCENTAGE * float(steps.front()->XpRequired));
    if (!isSettled) _progressView->SetProgress(fromProgress, fromXp);
    ReFocusCamera(true);
    co_await WaitWhile(CardPackManager::IsLoadingTransitionVisible, LOADING_TRANSITION_TIMEOUT);
    co_await Seconds(Paced(Pause));
    if (!isSettled) {
        co_await RaiseBar(steps, fromProgress, fromXp);
        co_await Seconds(Paced(Pause));
        // Reveals whatever is still queued, should the bar's last value have fallen just short of
        // a step.
        RevealRewardsUpTo(1);
        // Noted only after the bar has risen, so a climb cut short before this is shown again. The
        // balance is the one read at the start, so experience gained meanwhile calls for a new
        // climb.
        _settledXpBalance = balance;
    }
    co_await GiveRemainingRewards(steps);
    co_await AnnounceRank(steps);
    SetPlayerInControl(true);
    UpdateProgress();
}

Routine LeaguesSceneView::RaiseBar(StepList steps, float fromProgress, int fromXp) {
    constexpr float PROGRESS_DURATION_BASE = 0.5f, PROGRESS_DURATION_PER_STEP = 0.7f, PROGRESS_DURATION_MAX = 10,
                    Breath = 0.1f;
    // This replaces anything left from a stopped climb. The order of the steps is kept, and
    // RevealRewardsUpTo relies on it.
    _pendingRewardReveals = steps;
    std::erase_if(_pendingRewardReveals, [](const LeaguesStepData* step) { return step->IsRankStep(); });
    co_await Seconds(Paced(Breath));
    const auto apply = [=, this, toProgress = LeaguesManager::Instance()->TotalProgress(),
                        toXp = LeaguesManager::CurrentXpBalance()](float t) {
        const float progress = Lerp(fromProgress, toProgress, t);
        _progressView->SetProgress(progress, RoundToInt(Lerp(float(fromXp), float(toXp), t)));
        // The focus is instant because this runs at every tween update, which keeps the camera
        // level with the bar.
        ReFocusCamera(true);
        RevealRewardsUpTo(progress);
    };
    // Four steps take 3 * 0.7 + 0.5 = 2.6 seconds; from 15 steps on the limit of 10 applies.
    // Pacing comes after the limit, so it can halve the 10 as well.
    const float seconds =
        Min(float(steps.size() - 1) * PROGRESS_DURATION_PER_STEP + PROGRESS_DURATION_BASE, PROGRESS_DURATION_MAX);
    rising = Tween(0.0f, 1.0f, Paced(seconds), apply).Ease(Ease::InOutSine).Link(*this).Start();
    co_await rising;
}

void LeaguesSceneView::RevealRewardsUpTo(float progress) {
    const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
    // Only the front is looked at, and the loop stops at the first step not yet reached. One long
    // frame may reveal several.
    while (!_pendingRewardReveals.empty() &&
           leagues->GetTotalProgress(_pendingRewardReveals.front()->TotalXpRequired) <= progress) {
        const LeaguesStepData& step = *_pendingRewardReveals.front();
        // The step leaves the queue before it is completed, so it can't be handled twice. The
        // reference is to the step itself and stays valid when the list's pointer goes.
        _pendingRewardReveals.erase(_pendingRewardReveals.begin());
        const Ref<LeaguesStepView> view = _progressView->GetRewardStepView(step.Index);
        view->SetCompleted();
        if (step.GetRewardType() == RewardType::Coins || step.GetRewardType() == RewardType::Gems)
            leagues->CompleteStep(step, view->GetRewardContainerTransform());
    }
}

Routine LeaguesSceneView::GiveRemainingRewards(StepList steps) {
    constexpr float CARD_PACK_WAIT_TIMEOUT = 30;
    for (const LeaguesStepData* const step : steps) {
        // Completed steps are passed over, so going through the list again after a pack doesn't
        // give a reward twice.
        if (step->IsRankStep() || step->IsCompleted().Value()) continue;
        const RewardType type = step->GetRewardType();
        std::function<void()> comeBack;
        // Taking the callback empties it on the screen, so closing the tower for the pack doesn't
        // run it. It is handed over again when the tower reopens.
        if (type == RewardType::CardPack)  // whoever waits for the player to leave the tower waits on
            comeBack = [onFinish = TowersScreen()->TakeCloseCallback()] {
                LeaguesManager::Instance()->OpenLeaguesScreen(false, onFinish);
            };
        LeaguesManager::Instance()->CompleteStep(*step, &_progressView->PlayerProgressView()->Owner(), comeBack);
        // If the tower stays open, the wait lasts at most 30 seconds, so a pack that never
        // finishes can't hold up the remaining steps.
        if (type == RewardType::CardPack) co_await WaitWhile(IsPackOpening, CARD_PACK_WAIT_TIMEOUT);
        if (type == RewardType::Coins || type == RewardType::Gems) co_await Seconds(Paced(1));
    }
}

Routine LeaguesSceneView::AnnounceRank(StepList steps) {
    std::erase_if(steps, [](const LeaguesStepData* step) { return !step->IsRankStep(); });
    if (steps.empty()) co_return;
    // All new ranks are completed before the popup is asked for, so they count even if it doesn't
    // open. Only the last in the list is announced.
    for (const LeaguesStepData* const step : steps) LeaguesManager::Instance()->CompleteStep(*step);
    _avatarView->PlayAnimation(AvatarAnimations::Cheering);
    const Task<Ref<LeagueUpOverlayPopup>> opening = UIManager::Instance()->OpenPopupAsync<LeagueUpOverlayPopup>();
    // The popup may be null, and then there is nothing to fill or wait for. Otherwise the climb
    // waits until it is no longer the current one, and control returns after that.
    const Ref<LeagueUpOverlayPopup> popup = co_await opening;
    if (popup) popup->SetLeague(*LeaguesManager::Instance()->Configuration().GetRankData(steps.back()->RankId));
    while (popup && UIManager::Instance()->CurrentPopup() == popup) co_await NextFrame();
}

}  // namespace flumeway
