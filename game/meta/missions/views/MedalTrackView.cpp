#include "game/meta/missions/views/MedalTrackView.h"

#include "engine/picture/ParticleSystem.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(MedalTrackView, _missionsRewardBubbles, _progressBarGroup, _medal, _fillBar, _confettis, _duration, _ease)

void MedalTrackView::Initialize() {
    if (_missionsRewardBubbles.empty()) _missionsRewardBubbles = Owner().FindAllBelow<MissionsRewardBubble>(true);
    std::ranges::stable_sort(_missionsRewardBubbles, {},
                             [](const Ref<MissionsRewardBubble>& bubble) { return bubble->MissionRewardType(); });
    Track().OnRewardProgressUpdate.Add(this, &MedalTrackView::SetProgress);
    Track().SetRewardView(this);
    RefreshRewardTrack();
    PlaceMedal(GetNormalizedPosition(Track().RewardProgress()), GetBarLocalX(Track().RewardProgress()));
    SetProgress(Track().RewardProgress());
}

// What still falls would hang there until the next visit.
void MedalTrackView::OnDisable() { ShowPart(_confettis, false); }

void MedalTrackView::PlayConfettis() {
    _confettis->Owner().SetActive(true);
    _confettis->Clear();
    _confettis->Play();
}

float MedalTrackView::GetNormalizedPosition(int medals) const {
    return Clamp01(float(medals) / float(Track().GetTotalAmount()));
}

float MedalTrackView::GetBarLocalX(int medals) const {
    constexpr float BAR_WIDTH_PADDING = 20;
    return Max(_progressBarGroup->Width() - BAR_WIDTH_PADDING, 0.0f) * (GetNormalizedPosition(medals) - 0.5f);
}

void MedalTrackView::RefreshRewardTrack() {
    using enum MissionsRewardBubbleState;
    const MedalTrack::Stops stops = Track().GetStops();
    bool hasNext = false;
    for (const Ref<MissionsRewardBubble>& bubble : _missionsRewardBubbles) {
        const auto stop = std::ranges::find(stops, bubble->MissionRewardType(), &MedalTrackStop::type);
        if (stop == stops.end()) continue;
        bubble->SetRewardAmountAndGoal(stop->goal, stop->amount);
        bubble->SetProgressBarAnchoredPosition(GetBarLocalX(stop->goal));
        bubble->SetState(stop->goal <= Track().RewardProgress() ? Claimed
                         : std::exchange(hasNext, true)         ? Available
                                                                : Next);
    }
}

void MedalTrackView::MoveTo(int medals, std::function<void(bool)> onArrived) {
    constexpr float MEDAL_TILT_ANGLE = 15;
    const auto move = [=, this, fromFill = _fillBar->FillAmount(), toFill = GetNormalizedPosition(medals),
                       fromX = _medal->LocalPosition().x, toX = GetBarLocalX(medals)](float t) {
        PlaceMedal(LerpUnclamped(fromFill, toFill, t), LerpUnclamped(fromX, toX, t));
    };
    const auto arrive = [=, this] {
        Tilt(0);
        const bool hasClaimed = CheckReward();
        if (onArrived) onArrived(hasClaimed);
    };
    slide.Cancel();
    Tilt(-MEDAL_TILT_ANGLE);
    slide = Tween(0.0f, 1.0f, _duration, move).Ease(_ease).Link(*this).OnComplete(arrive).Start();
}

void MedalTrackView::PlaceMedal(float fill, float medalX) {
    _fillBar->SetFillAmount(fill);
    _medal->SetLocalPosition({medalX, _medal->LocalPosition().y, 0});
}

void MedalTrackView::Tilt(float degrees) {
    constexpr float MEDAL_TILT_DURATION = 0.25f;
    const auto turn = [this](float value) { _medal->SetLocalEuler({0, 0, angle = value}); };
    tilt.Cancel();
    tilt = Tween(angle, degrees, MEDAL_TILT_DURATION, turn).Ease(_ease).Link(*this).Start();
}

bool MedalTrackView::CheckReward() {
    int claimOrder = 0;
    bool hasNext = false;
    for (const Ref<MissionsRewardBubble>& bubble : _missionsRewardBubbles) {
        if (bubble->MissionsRewardState() == MissionsRewardBubbleState::Claimed) continue;
        if (bubble->GetRewardGoal() <= Track().RewardProgress()) bubble->ClaimReward(Track(), ++claimOrder);
        else if (!std::exchange(hasNext, true) && bubble->MissionsRewardState() != MissionsRewardBubbleState::Next)
            bubble->SetState(MissionsRewardBubbleState::Next);
    }
    return claimOrder > 0;
}

}  // namespace flumeway
