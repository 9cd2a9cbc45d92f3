/*
 * Lays out labels, rank badges and reward models along the finished tower and moves the progress
 * bar beside it. Initialize runs once the steps have been placed, since it takes heights from
 * them, and ends by showing the manager's progress. After that the bar's fill is the one source of
 * the player's place: SetProgress writes it and GetProgressPosition turns it into a point in the
 * world. Badges and reward labels are remembered in separate lists for later updates.
 */
#include "game/meta/missions/leagues/tower/LeaguesProgressView.h"

#include "game/meta/missions/leagues/LeaguesManager.h"

#include <cmath>

namespace flumeway {

using namespace engine;

FIELDS(LeaguesPlayerProgressView, _playerXp)
FIELDS(LeaguesProgressView, _progressBarRect, _progressBar, _playerProgressView, _stepsContainer, _leaguesContainer,
       _stepViewPrefab, _rankViewPrefab)

void LeaguesPlayerProgressView::SetData(int xp) { _playerXp->SetText(LeaguesManager::FormatXp(xp)); }

void LeaguesProgressView::Initialize(float towerHeight, LeaguesConfiguration& configuration,
                                     const std::vector<Ref<LeaguesTowerStep>>& towerSteps) {
    constexpr float TopPercentage = 1, LowestPercentage = 99;
    // The tower's height is in world units and the rectangle's is local. A tower of 200 at a scale
    // of 0.5 needs a height of 400; GetProgressPosition multiplies by the scale again.
    _progressBarRect->SetHeight(towerHeight / _progressBarRect->Owner().WorldScale().y);
    for (const Ref<LeaguesTowerStep>& towerStep : towerSteps) {
        const LeaguesStepData& step = towerStep->Data();
        const LeaguesRewardView* const reward = configuration.GetRewardView(step.GetRewardType());
        const Vector3 point = towerStep->StepPointPosition(),
                      place{towerStep->Owner().Position().x, point.y, _stepsContainer->Position().z};
        // Every step gets a label, but only those of reward steps go into _rewardViews, so a reset
        // leaves the labels of ranks alone.
        LeaguesStepView& label = CopyOf(*_stepViewPrefab, _stepsContainer.Get());
        label.Owner().SetPosition(place);
        label.SetData(step, reward);
        if (step.IsRankStep()) {
            LeaguesRankData& rank = *configuration.GetRankData(step.RankId);
            // The share runs from 99 at the first step down to 1 at the last. With 21 steps, step
            // 11 has a height of 0.5 and gets 1 + 98 * 0.5 = 50. It is stored in the
            // configuration's own record, which is why that comes in non-const.
            const float height = InverseLerp(1.0f, float(towerSteps.size()), float(step.Index));
            rank.Percentage = std::floor(TopPercentage + (LowestPercentage - TopPercentage) * (1 - height));
            LeaguesRankView& badge = CopyOf(*_rankViewPrefab, _leaguesContainer.Get());
            badge.Owner().SetPosition({_leaguesContainer->Position().x, place.y, place.z});
            badge.SetData(rank, {.allowsModel = true});
            _rankViews.push_back(&badge);
        } else {
            // A step without a reward view, or whose view has no model for this iteration, keeps
            // just its label.
            if (const Ref<SceneObject> model = reward ? reward->GetViewPrefab(step.RewardIteration) : nullptr)
                Copy(*model, &towerStep->Owner()).SetPosition(point);
            _rewardViews.push_back(&label);
        }
    }
    UpdateTotalProgress();
}

void LeaguesProgressView::SetProgress(float progress, int xp) {
    _progressBar->SetFillAmount(progress);
    _playerProgressView->SetData(xp);
    // The position is read from the fill, so the fill has to be set first.
    _playerProgressView->Owner().SetPosition(GetProgressPosition());
}

void LeaguesProgressView::UpdateTotalProgress() {
    const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
    SetProgress(leagues->TotalProgress(), LeaguesManager::CurrentXpBalance());
    // Without a current step the search starts at index 0. Past the last rank there is no next
    // one, and no badge shines.
    const LeaguesStepData* const next =
        leagues->Configuration().NextRankStep(leagues->CurrentStep() ? leagues->CurrentStep()->Index : 0);
    for (const Ref<LeaguesRankView>& view : _rankViews) {
        view->ActivateShiny(next && view->Data().RankId == next->RankId);
        view->RefreshTexts();  // the language may have changed
    }
}

Vector3 LeaguesProgressView::GetProgressPosition() const {
    const SceneObject& bar = _progressBarRect->Owner();
    return bar.Position() +
           Vector3::Up() * (_progressBar->FillAmount() * _progressBarRect->Height() * bar.WorldScale().y);
}

void LeaguesProgressView::ShowOnlyBetween(float bottom, float top) {
    // Only the position of each view is tested, not its size, so the caller has to add a margin
    // for what reaches into the picture.
    for (const Ref<SceneObject>& container : {_stepsContainer, _leaguesContainer})
        for (SceneObject* const view : container->Children())
            view->SetActive(view->Position().y > bottom && view->Position().y < top);
}

Ref<LeaguesStepView> LeaguesProgressView::GetRewardStepView(int stepIndex) const {
    const auto found =
        std::ranges::find(_rewardViews, stepIndex, [](const Ref<LeaguesStepView>& view) { return view->Data().Index; });
    // Rank steps were never added to the list, so their index gives null, as does an unknown one.
    return found == _rewardViews.end() ? nullptr : *found;
}

void LeaguesProgressView::ResetRewardViews() {
    for (const Ref<LeaguesStepView>& view : _rewardViews) view->ResetState();
}

}  // namespace flumeway
