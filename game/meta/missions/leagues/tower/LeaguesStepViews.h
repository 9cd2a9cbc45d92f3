// What is written beside the tower: each step's experience and reward, and each rank's badge.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/ShineEffect.h"
#include "game/meta/missions/leagues/LeaguesConfiguration.h"

namespace flumeway {

class LeaguesStepView : public engine::Component {
    COMPONENT_TYPE(LeaguesStepView, engine::Component)

public:
    void SetData(const LeaguesStepData& step, const LeaguesRewardView* reward);
    const LeaguesStepData& Data() const { return *_data; }
    void SetCompleted();  // its mark pops up
    void ResetState();
    engine::Ref<engine::SceneObject> GetRewardContainerTransform() const { return _rewardContainer; }

private:
    void ShowClaimed(bool isClaimed);

    engine::Ref<engine::Label> _totalXpRequired, _rewardValue;
    engine::Ref<engine::SceneObject> _rewardContainer, _rewardClaimedView;
    engine::Ref<engine::Image> _rewardImage;
    const LeaguesStepData* _data = nullptr;
    engine::TweenHandle _completedScaleHandle;
};

class LeaguesRankView : public engine::Component {
    COMPONENT_TYPE(LeaguesRankView, engine::Component)

public:
    struct Look {
        bool shines = false;
        bool allowsModel = false;  // in place of its icon, where the rank has one
    };

    void SetData(const LeaguesRankData& rank, Look look);
    const LeaguesRankData& Data() const { return *_data; }
    void ActivateShiny(bool value);
    void RefreshTexts();

private:
    engine::Ref<engine::Image> _rankImage;
    engine::Ref<engine::ShineEffect> _shiny;
    engine::Ref<engine::SceneObject> _rays;  // shown with the shine; may be none
    engine::Ref<engine::Label> _rankTitle, _rankDescText;
    const LeaguesRankData* _data = nullptr;
};

}  // namespace flumeway
