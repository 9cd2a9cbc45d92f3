// The bar that climbs beside the tower with the player on its top, and the labels, badges and rewards of all steps.
#pragma once

#include "game/meta/missions/leagues/tower/LeaguesStepViews.h"
#include "game/meta/missions/leagues/tower/LeaguesTowerBuilder.h"

namespace flumeway {

class LeaguesPlayerProgressView : public engine::Component {
    COMPONENT_TYPE(LeaguesPlayerProgressView, engine::Component)

public:
    void SetData(int xp);

private:
    engine::Ref<engine::Label> _playerXp;
};

class LeaguesProgressView : public engine::Component {
    COMPONENT_TYPE(LeaguesProgressView, engine::Component)

public:
    void Initialize(float towerHeight, LeaguesConfiguration& configuration,
                    const std::vector<engine::Ref<LeaguesTowerStep>>& towerSteps);
    void SetProgress(float progress, int xp);       // 0 to 1
    void UpdateTotalProgress();                     // as the manager has it; the next rank shines
    engine::Vector3 GetProgressPosition() const;    // the top of what is filled
    void ShowOnlyBetween(float bottom, float top);  // heights in the world: what is out of view is not drawn

    engine::Ref<LeaguesStepView> GetRewardStepView(int stepIndex) const;  // none for a rank
    void ResetRewardViews();
    engine::Ref<LeaguesPlayerProgressView> PlayerProgressView() const { return _playerProgressView; }

private:
    engine::Ref<engine::RectTransform> _progressBarRect;  // its pivot is at its foot
    engine::Ref<engine::Image> _progressBar;
    engine::Ref<LeaguesPlayerProgressView> _playerProgressView;
    engine::Ref<engine::SceneObject> _stepsContainer, _leaguesContainer;
    engine::Ref<LeaguesStepView> _stepViewPrefab;
    engine::Ref<LeaguesRankView> _rankViewPrefab;

    std::vector<engine::Ref<LeaguesRankView>> _rankViews;
    std::vector<engine::Ref<LeaguesStepView>> _rewardViews;
};

}  // namespace flumeway
