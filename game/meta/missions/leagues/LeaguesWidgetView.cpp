/*
 * Shows the rank icon, the fill towards the next rank and the experience, either at once or as a
 * gain. Each setter also records what it shows, and the animated update starts from those records.
 * Three things then run side by side: the icon's change, the fill, and the count of experience.
 * The first two are tracked as motions, the last is a routine run by the manager.
 */
#include "game/meta/missions/leagues/LeaguesWidgetView.h"

#include "engine/core/Time.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(LeaguesWidgetView, _isButtonWidget, _leagueIcon, _currentLeagueProgress, _playerXp, _xpIconTransform,
       _notification)
METHODS(LeaguesWidgetView, Callback_OnWidgetButtonClicked)

void LeaguesWidgetView::OnCreate() {
    if (const Ref<Button> button = GetComponent<Button>()) button->SetInteractable(_isButtonWidget);
    if (_isButtonWidget && LeaguesManager::Registered())
        UpdateProgress();  // the main menu is made after the leagues have begun
}

void LeaguesWidgetView::Callback_OnWidgetButtonClicked() {
    if (_isButtonWidget) LeaguesManager::Instance()->OpenLeaguesScreen(true, nullptr);
}

void LeaguesWidgetView::ShowRank(const LeaguesRankData* rank) {
    _currentRank = rank;
    if (rank) _leagueIcon->SetSprite(rank->Icon);
}
void LeaguesWidgetView::ShowXp(int xp) { _playerXp->SetText(LeaguesManager::FormatXp(_currentXp = xp)); }
void LeaguesWidgetView::ApplyProgress(float value) { _currentLeagueProgress->SetFillAmount(_currentProgress = value); }
void LeaguesWidgetView::UpdateBadge() {
    ShowPart(_notification, _isButtonWidget && LeaguesManager::Instance()->IsPendingCompletedReward());
}

void LeaguesWidgetView::UpdateProgress() {
    // Motions and count are ended first, because they write the same values that are set below and
    // would overwrite them on later frames.
    motions.Complete();
    counting.Stop();
    ShowRank(LeaguesManager::Instance()->CurrentRank());
    ApplyProgress(LeaguesManager::Instance()->CurrentStepProgress());
    ShowXp(LeaguesManager::CurrentXpBalance());
    UpdateBadge();
}

void LeaguesWidgetView::UpdateProgressAnimated() {
    constexpr float RANK_CHANGE_DELAY = 0.5f, RANK_ICON_POP_SCALE = 1.2f, RANK_ICON_SCALE_DURATION = 0.25f;
    constexpr float PROGRESS_DURATION = 1, PROGRESS_HALF_DURATION = 0.5f;
    // A hidden widget has nobody to count for, so it takes the final values directly.
    if (!Owner().IsActiveInTree()) return UpdateProgress();
    motions.Complete();
    // Ranks are compared by address, so the icon changes only when the manager names another
    // record. The half second before the change matches the time the fill needs to reach the end
    // when it wraps.
    if (const LeaguesRankData* const rank = LeaguesManager::Instance()->CurrentRank(); rank != _currentRank) {
        const auto scale = [this](float size) { _leagueIcon->Owner().SetLocalScale(Vector3::One() * size); };
        motions.Track(
            Sequence()
                .Interval(RANK_CHANGE_DELAY)
                .Call([=, this] { ShowRank(rank); })
                .Append(Tween(RANK_ICON_POP_SCALE, 1.0f, RANK_ICON_SCALE_DURATION, scale).Ease(Ease::OutCubic))
                .Link(*this)
                .Start());
    }
    UpdateBadge();

    const float target = LeaguesManager::Instance()->CurrentStepProgress();
    const auto fill = [this](float from, float to, float seconds) {
        return Tween(from, to, seconds, [this](float value) { ApplyProgress(value); }).Ease(Ease::OutCubic);
    };
    Sequence filling;
    // A smaller target means the bar has passed a rank. From 0.8 to 0.3 it fills 0.8 to 1 in half
    // a second, then 0 to 0.3 in another half, so both cases last one second.
    if (target >= _currentProgress) filling.Append(fill(_currentProgress, target, PROGRESS_DURATION));
    else
        filling.Append(fill(_currentProgress, 1, PROGRESS_HALF_DURATION))
            .Append(fill(0, target, PROGRESS_HALF_DURATION));
    motions.Track(filling.Link(*this).Start());

    counting.Stop();
    counting = LeaguesManager::Instance()->StartRoutine(
        CountXp(LeaguesManager::CurrentXpBalance()));  // it ends right though this is hidden
}

Routine LeaguesWidgetView::CountXp(int target) {
    for (float elapsed = 0; elapsed < 1 && IsAlive(); elapsed += Time::Delta()) {
        // Each step starts from the number last shown, so the count runs ahead of an even one.
        // From 100 to 200 with frames of 0.1 seconds it shows 100, 110, 128, 150.
        ShowXp(RoundToInt(Lerp(float(_currentXp), float(target), elapsed)));
        co_await NextFrame();
    }
    // The loop ends before elapsed reaches 1, so the exact target is set here. The widget may be
    // destroyed while the manager runs this, hence the checks.
    if (IsAlive()) ShowXp(target);
}

}  // namespace flumeway
