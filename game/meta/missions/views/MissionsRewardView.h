// The track of every day's medals, at the top of the missions' screen.
#pragma once

#include "game/meta/missions/views/MedalTrackView.h"

namespace flumeway {

class MissionsRewardView : public MedalTrackView {
    COMPONENT_TYPE(MissionsRewardView, MedalTrackView)

public:
    void RefreshRewardTrack() override;

protected:
    void OnStart() override;
    MedalTrack& Track() const override;
    void SetProgress(int medals) override;

private:
    engine::Ref<engine::SceneObject> _rewarStepsDots;  // shown from the second track on
    engine::Ref<engine::Label> _medelsCount;
};

}  // namespace flumeway
