// A bar that fills, on its own or as it is told, with markers that ride on it: the race's way, countdowns, gauges.
#pragma once

#include "game/ui/views/UIView.h"

namespace engine {
class Image;
class Label;
class Slider;
}

namespace flumeway {

class CharController;
class Indicator;

class ProgressBarView : public UIView {
    COMPONENT_TYPE(ProgressBarView, UIView)

public:
    bool showFirstBot = true;              // marks the leading rival while the player isn't first
    engine::Ref<engine::Label> levelText;  // these may be missing, as the markers
    engine::Ref<engine::Image> fillBar;
    engine::Ref<engine::RectTransform> progressBarGroup;  // as wide as the markers' way
    engine::Ref<Indicator> playerIndicator, aiIndicator;

    // Shares of the bar: at once, or in so many seconds. Either ends a motion that still runs.
    void ShowProgress(float value);
    void SetProgress(std::function<void()> callBack, float startValue, float endValue, float duration,
                     engine::TweenClock clock = engine::TweenClock::Scaled);
    void Kill() { _fillHandle.Cancel(); }  // stops it where it is
    void Reset();
    void UpdateLevelText();
    void SetLeader(engine::Ref<CharController> leader) { _leader = leader; }  // wears the crown; for the markers
    float FillAmount() const;
    engine::Ref<engine::Image> FillBar() const { return fillBar; }

protected:
    void OnStart() override {}  // one that was placed in a scene stays

private:
    void Initialize();
    void PlaceIndicators(float progress);
    bool _Initialised = false;
    engine::Ref<CharController> _leader;
    engine::TweenHandle _fillHandle;
};

// A bar with its share in percent.
class BarWithAmount : public engine::Component {
    COMPONENT_TYPE(BarWithAmount, engine::Component)

public:
    engine::Ref<engine::Slider> _slider;
    engine::Ref<engine::Label> _amountText;
    void SetCompletion(float completion);  // 0 to 1
    void SetCompletion(int completionPercentage);
};

// How near the player has come to a place, in a straight line. It never goes back.
class PlayerDistanceCompletionTracker : public BarWithAmount {
    COMPONENT_TYPE(PlayerDistanceCompletionTracker, BarWithAmount)

public:
    void StartTracking(engine::Vector3 startPosition, engine::Vector3 targetPosition);
    void StopTracking() { Owner().SetActive(false); }
    float CurrentCompletion() const { return currentCompletion; }
    float TotalDistance() const { return totalDistance; }

protected:
    void OnLateFrame() override;

private:
    engine::Vector3 _targetPosition;
    engine::Ref<CharController> player;  // none: it doesn't track
    float currentCompletion = 0, totalDistance = 0;
};

}  // namespace flumeway
