// Slides the gauge in from the nearer side of the screen and out again. It owns the gauge's place and alpha.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/interface/RectTransform.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

enum class GaugeSlideState { Shown = 0, SlidingIn = 1, SlidingOut = 2, Hidden = 3 };

class GaugeSlide {
public:
    float inSeconds = 0.3f;
    float holdSeconds = 2.5f;  // of a peek
    float outSeconds = 0.3f;
    float hiddenMargin = 40;        // beyond the screen's edge
    std::function<void()> onShown;  // it is all the way in

    void Bind(engine::RectTransform& gauge);  // where it stands now is where it is shown; nothing for the same again
    void SlideGaugeIn(bool animate);
    void SlideGaugeOut(bool animate, float delay = 0);
    void ShowAtOnce();  // without telling
    void MoveShownPlace(engine::Vector2 by);
    engine::Vector2 Displacement() const { return rect->AnchoredPosition() - _gaugeShownPosition; }
    GaugeSlideState State() const { return _gaugeSlideState; }

private:
    void StartGaugeSlideOut();
    void SetGaugeVisual(engine::Vector2 position, float alpha, GaugeSlideState state);
    engine::Vector2 GaugeHiddenPosition() const;

    engine::Ref<engine::RectTransform> rect;
    engine::Ref<engine::CanvasGroup> group;
    engine::Vector2 _gaugeShownPosition;
    GaugeSlideState _gaugeSlideState = GaugeSlideState::Shown;
    MotionGroup _gaugeSlideMotions;
    engine::TweenHandle _gaugeLifespanHandle;  // the wait before it leaves
};

}  // namespace flumeway
