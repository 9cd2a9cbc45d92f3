// The small panel of a cup: its name, a dot for each race, and the reward behind the last one. It follows the cup
// manager while it is enabled; screens that stage a result force it to show what is not booked yet.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"

namespace flumeway {

class CupData;

// A row of dots. Each has four children, of which one is shown: inactive, active, completed, failed.
class CupProgressView : public engine::Component {
    COMPONENT_TYPE(CupProgressView, engine::Component)

public:
    enum class DotLook { Inactive, Active, Completed, Failed };

    engine::Ref<engine::SceneObject> _dotPrefab;

    // `progress` is the race that is being played, from 1.
    void Initialize(int total, int progress);
    void UpdateProgress(int total, int progress);
    float GetDotWidth(int total) const;
    engine::Vector3 GetLastDotPosition() const;  // the middle of its right edge, in the world

    // Dots count from 0; those that don't exist are ignored.
    void SetPendingCompletedDot(int index);  // it stays inactive until it is completed by hand
    void ClearPendingCompletedDot() { _pendingCompletedDotIndex = -1; }
    void SetCompletedDot(int index, bool animate);
    void SetFailedDot(int index, bool animate) { SetDot(index, DotLook::Failed, animate); }
    void SetActiveDot(int index) { SetDot(index, DotLook::Active, false); }
    engine::Task<> AnimateDotsInAsync(float interval, float duration, engine::CancelToken token);

private:
    void SetDot(int index, DotLook look, bool animate);

    std::vector<engine::Ref<engine::SceneObject>> _dots;
    int _pendingCompletedDotIndex = -1;
};

class CupHUD : public engine::Component {
    COMPONENT_TYPE(CupHUD, engine::Component)

public:
    engine::Ref<engine::Label> _cupName;
    engine::Ref<engine::SceneObject> _activeState;
    engine::Ref<engine::SceneObject> _completedState;
    engine::Ref<CupProgressView> _progressView;
    engine::Ref<engine::Image> _reward;  // may be none
    engine::Ref<engine::Sprite> _oldPackSprite;

    // As the player reads it: translated where there is a text of that name.
    static std::string Title(const CupData& cup, bool withIteration);

    void SetCup(const CupData& cup);
    void UpdateCup(const CupData& cup);
    void SetRewardVisible(bool visible);

    // Races count from 1.
    void ForceSetActiveState();
    void ForceSetCompletedState();
    void SetPendingCompletedRace(int race) { _progressView->SetPendingCompletedDot(race - 1); }
    void ClearPendingCompletedRace() { _progressView->ClearPendingCompletedDot(); }
    void ForceSetCompletedDotForRace(int race) { _progressView->SetCompletedDot(race - 1, true); }
    void ForceSetCurrentDotToCompleted();
    void ForceSetCurrentDotToFailed();
    engine::Task<> AnimateDotsInAsync(float interval, float duration, engine::CancelToken token) {
        return _progressView->AnimateDotsInAsync(interval, duration, std::move(token));
    }

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    void Initialize();
    void OnMainMenuReady(int) { Initialize(); }
    void OnCupChanged(const CupData& cup);
    void ShowState(bool isCompleted);
    void UpdateRewardVisibility();
    void UpdateRewardPosition();
    engine::Routine PlaceReward();

    engine::TweenHandle _punchHandle;
    engine::RoutineHandle rewardPlacement;
    bool _hasCupBeenSet = false;
    bool _hideReward = false;
};

}  // namespace flumeway
