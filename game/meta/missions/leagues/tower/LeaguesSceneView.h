// The leagues' tower in three dimensions, built when it is first shown, and its two shows: the first visit's sweep from
// the top, and the climb over pending steps. Coins and gems are paid as the bar passes them, then packs open, then the
// highest new rank is announced. A pack's screen ends the climb; the next opening goes on with what is left.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"

namespace flumeway {

class LeaguesBackgroundView;
class LeaguesProgressView;
class LeaguesStepData;
class LeaguesTowerBuilder;
class PlayerAvatarView;
class ScrollCamera;

class LeaguesSceneView : public engine::Component {
    COMPONENT_TYPE(LeaguesSceneView, engine::Component)

public:
    using StepList = std::vector<const LeaguesStepData*>;

    void Enable();
    void Disable();
    void UpdateProgress();
    void ResetRewardViews();
    void ReFocusCamera(bool instant);
    int GetCameraFocusStatus() const;  // of the player's place: -1 above the view, 0 in it, 1 below

    void StartStepCompletionSequence(StepList pendingSteps);
    void ShowFirstTimeUserExperience();

protected:
    void OnLateFrame() override;

private:
    void Build();
    void RefreshCameraBounds();
    void CreateAvatar();
    void SetPlayerInControl(bool value);
    engine::Routine SweepFromTheTop();
    engine::Routine Climb(StepList steps);
    engine::Routine RaiseBar(StepList steps, float fromProgress, int fromXp);
    void RevealRewardsUpTo(float progress);
    engine::Routine GiveRemainingRewards(StepList steps);
    engine::Routine AnnounceRank(StepList steps);

    engine::Ref<ScrollCamera> _scrollCamera;
    engine::Ref<LeaguesTowerBuilder> _towerBuilder;
    engine::Ref<LeaguesBackgroundView> _backgroundView;
    engine::Ref<LeaguesProgressView> _progressView;
    engine::Ref<PlayerAvatarView> _avatarView;

    float _towerHeight = 0;      // 0: not built yet
    int _settledXpBalance = -1;  // whose climb has been shown
    StepList _pendingRewardReveals;
    engine::RoutineHandle show;
    engine::TweenHandle rising;
};

}  // namespace flumeway
