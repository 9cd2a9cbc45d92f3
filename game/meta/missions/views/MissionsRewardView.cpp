#include "game/meta/missions/views/MissionsRewardView.h"

#include "game/meta/missions/MissionsRewardManager.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(MissionsRewardView, _rewarStepsDots, _medelsCount)

MedalTrack& MissionsRewardView::Track() const { return *MissionsRewardManager::Instance(); }

void MissionsRewardView::OnStart() {
    MissionsRewardManager::Instance()->OnResetsUpdate.AddOwned(this, [this](int) { RefreshRewardTrack(); });
    Initialize();
}

void MissionsRewardView::RefreshRewardTrack() {
    MedalTrackView::RefreshRewardTrack();
    ShowPart(_rewarStepsDots, MissionsRewardManager::Instance()->RewardResets() > 1);
}

void MissionsRewardView::SetProgress(int medals) {
    _medelsCount->SetText(std::to_string(medals));
    MoveTo(medals);
}

}  // namespace flumeway
