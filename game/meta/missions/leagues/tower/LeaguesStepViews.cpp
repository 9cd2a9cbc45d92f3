/*
 * Fills the labels, icons and marks beside the tower from configuration records. Both views keep a
 * pointer to the record passed to SetData, not a copy, so that record must outlive the view, and
 * SetData has to run before Data or RefreshTexts. A step's reward is either claimed, with a mark,
 * or open, with its amount and icon; SetData, ResetState and SetCompleted all switch between the
 * two through ShowClaimed.
 */
#include "game/meta/missions/leagues/tower/LeaguesStepViews.h"

#include "game/foundation/texts/Translate.h"
#include "game/meta/missions/leagues/LeaguesHelper.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(LeaguesStepView, _totalXpRequired, _rewardValue, _rewardContainer, _rewardClaimedView, _rewardImage)
FIELDS(LeaguesRankView, _rankImage, _shiny, _rays, _rankTitle, _rankDescText)

void LeaguesStepView::SetData(const LeaguesStepData& step, const LeaguesRewardView* reward) {
    _data = &step;
    _totalXpRequired->SetText(LeaguesManager::FormatXp(step.TotalXpRequired));
    ShowPart(_rewardContainer,
             !step.IsRankStep() && step.GetRewardType() != RewardType::CardPack);  // its model says it all
    _rewardValue->SetText(std::to_string(step.RewardAmount()));
    // With a null reward the image keeps the sprite it had.
    if (reward) _rewardImage->SetSprite(reward->Icon);
    ShowClaimed(!step.IsRankStep() && step.IsCompleted().Value());
}

void LeaguesStepView::ShowClaimed(bool isClaimed) {
    // A pop still under way would go on writing the scale, so it is cancelled before the mark
    // returns to its normal size.
    _completedScaleHandle.Cancel();
    _rewardClaimedView->SetLocalScale(Vector3::One());
    ShowPart(_rewardClaimedView, isClaimed);
    ShowPart(_rewardValue, !isClaimed);
    ShowPart(_rewardImage, !isClaimed);
}

void LeaguesStepView::SetCompleted() {
    constexpr float COMPLETED_SCALE_FROM = 1.75f, COMPLETED_SCALE_DURATION = 0.25f;
    // Must come before the tween starts, since it cancels the handle and resets the scale. The
    // mark then shrinks from 1.75 to 1, dipping a little below 1 on the way because of OutBack.
    ShowClaimed(true);
    const auto scale = [mark = _rewardClaimedView](float size) { mark->SetLocalScale(Vector3::One() * size); };
    _completedScaleHandle = Tween(COMPLETED_SCALE_FROM, 1.0f, COMPLETED_SCALE_DURATION, scale)
                                .Ease(Ease::OutBack)
                                .Link(_rewardClaimedView)
                                .Start();
}

void LeaguesStepView::ResetState() { ShowClaimed(false); }

void LeaguesRankView::SetData(const LeaguesRankData& rank, Look look) {
    _data = &rank;
    _rankImage->SetSprite(rank.Icon);
    if (look.allowsModel && rank.ViewPrefab) {
        SceneObject& badge = Copy(*rank.ViewPrefab, &_rankImage->Owner());
        badge.SetLocalPlace({}, {});
        badge.SetLocalScale(Vector3::One());
        // Only the image component is switched off, not its object: the badge was just placed
        // under that object and would vanish with it.
        _rankImage->SetEnabled(false);
    }
    ActivateShiny(look.shines);
    _rankTitle->SetColor(rank.color);
    RefreshTexts();
}

// Reads nothing but the stored record, so texts can be renewed without touching the badge or the
// shine.
void LeaguesRankView::RefreshTexts() {
    _rankTitle->SetText(LeaguesHelper::DisplayName(_data->RankName));
    _rankDescText->SetText(Translate("TOP_PERCENTAGE_OF_PLAYERS", _data->Percentage));
}

void LeaguesRankView::ActivateShiny(bool value) {
    _shiny->SetEnabled(value);
    value ? _shiny->Play() : _shiny->Stop();
    ShowPart(_rays, value);
}

}  // namespace flumeway
