// The event's track of medals: a dot for each step, its bubbles
// where their goals are, and the count of claimed missions.
#pragma once

#include "game/meta/missions/views/MedalTrackView.h"

namespace flumeway {

class SpecialMissionsRewardView : public MedalTrackView {
    COMPONENT_TYPE(SpecialMissionsRewardView, MedalTrackView)

public:
    void RefreshRewardTrack() override;
    void RefreshFinalRewardPreview();

protected:
    void OnCreate() override;
    MedalTrack& Track() const override;
    void SetProgress(int medals) override;

private:
    void UpdateFinalRewardCount(int completed);
    void PlaceStepDots();

    engine::Ref<engine::RectTransform> _rewardStepDot;  // the template of the others
    engine::Ref<engine::Label> _requiredCountText;
    std::vector<engine::Ref<engine::RectTransform>> _rewardStepDots;
};

}  // namespace flumeway
