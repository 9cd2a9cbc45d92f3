#include "game/meta/missions/special/views/SpecialMissionsRewardView.h"

#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardResolver.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(SpecialMissionsRewardView, _rewardStepDot, _requiredCountText)

MedalTrack& SpecialMissionsRewardView::Track() const { return *SpecialMissionsRewardManager::Instance(); }

void SpecialMissionsRewardView::OnCreate() {
    const Ref<SpecialMissionsRewardManager> rewards = SpecialMissionsRewardManager::Instance();
    rewards->OnCompletedMissionsChanged.Add(this, &SpecialMissionsRewardView::UpdateFinalRewardCount);
    rewards->OnFinalRewardClaimed.Add(this, &MedalTrackView::PlayConfettis);
    UpdateFinalRewardCount(rewards->CompletedMissions());
    Initialize();
}

void SpecialMissionsRewardView::UpdateFinalRewardCount(int completed) {
    _requiredCountText->SetText(Format("{0}/{1}", completed, SpecialMissionsRewardManager::MissionsRequired()));
}

void SpecialMissionsRewardView::RefreshRewardTrack() {
    MedalTrackView::RefreshRewardTrack();
    RefreshFinalRewardPreview();
    PlaceStepDots();
}

void SpecialMissionsRewardView::RefreshFinalRewardPreview() {
    if (!SpecialMissionsManager::Instance()->ShouldShowWidget())
        return;  // the next event's reward is decided in its time
    for (const Ref<MissionsRewardBubble>& bubble : _missionsRewardBubbles) {
        if (bubble->MissionRewardType() != MissionsRewardType::FinalCardReward) continue;
        if (const std::optional<int> packs = SpecialMissionsRewardResolver::TryGetEpicCardPackFallbackReward())
            bubble->SetEpicCardPackRewardPreview(*packs);
        else bubble->SetCardRewardPreview(SpecialMissionsRewardResolver::TryGetPreviewCard(), false);
    }
}

void SpecialMissionsRewardView::PlaceStepDots() {
    const int steps = Track().GetTotalAmount();
    ShowPart(_rewardStepDot, false);
    while (int(_rewardStepDots.size()) < steps)
        _rewardStepDots.push_back(&CopyOf(*_rewardStepDot, _rewardStepDot->Owner().Parent().Get()));
    for (int i = 0; i < int(_rewardStepDots.size()); ++i) {
        const Ref<RectTransform> dot = _rewardStepDots[size_t(i)];
        ShowPart(dot, i < steps);
        dot->SetAnchoredPosition({GetBarLocalX(i + 1), dot->AnchoredPosition().y});
    }
}

void SpecialMissionsRewardView::SetProgress(int medals) {
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Instance();
    MoveTo(medals, [event, number = event->BeginRewardPresentation()](bool hasClaimed) {
        event->NotifyRewardPresentationFinished(number, hasClaimed);
    });
}

}  // namespace flumeway
