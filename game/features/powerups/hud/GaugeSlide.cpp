#include "game/features/powerups/hud/GaugeSlide.h"

#include "game/ui/notifications/LayoutItemAnimators.h"

namespace flumeway {

using namespace engine;

void GaugeSlide::Bind(RectTransform& gauge) {
    if (rect == Ref(&gauge)) return;
    rect = &gauge;
    group = gauge.GetComponent<CanvasGroup>();
    if (!group) group = &gauge.Owner().AddComponent<CanvasGroup>();
    _gaugeShownPosition = gauge.AnchoredPosition();
    ShowAtOnce();
}

void GaugeSlide::SetGaugeVisual(Vector2 position, float alpha, GaugeSlideState state) {
    _gaugeLifespanHandle.Cancel();
    _gaugeSlideMotions.Kill();
    rect->SetAnchoredPosition(position);
    group->alpha = alpha;
    _gaugeSlideState = state;
}

void GaugeSlide::ShowAtOnce() { SetGaugeVisual(_gaugeShownPosition, 1, GaugeSlideState::Shown); }

// A motion towards the old place would undo it.
void GaugeSlide::MoveShownPlace(Vector2 by) {
    _gaugeShownPosition += by;
    if (_gaugeSlideState == GaugeSlideState::SlidingIn) SlideGaugeIn(false);
    else rect->SetAnchoredPosition(rect->AnchoredPosition() + by);
}

void GaugeSlide::SlideGaugeIn(bool animate) {
    _gaugeLifespanHandle.Cancel();
    if (!animate || _gaugeSlideState == GaugeSlideState::Shown) {
        ShowAtOnce();
        return onShown();
    }
    if (_gaugeSlideState == GaugeSlideState::SlidingIn) return;
    const Vector2 start =
        _gaugeSlideState == GaugeSlideState::Hidden ? GaugeHiddenPosition() : rect->AnchoredPosition();
    SetGaugeVisual(start, group->alpha, GaugeSlideState::SlidingIn);
    NotificationSlideTween::In(_gaugeSlideMotions, rect, group, start, _gaugeShownPosition, group->alpha, inSeconds,
                               [this] {
                                   _gaugeSlideState = GaugeSlideState::Shown;
                                   onShown();
                               });
}

void GaugeSlide::SlideGaugeOut(bool animate, float delay) {
    _gaugeLifespanHandle.Cancel();
    if (!animate) SetGaugeVisual(GaugeHiddenPosition(), 0, GaugeSlideState::Hidden);
    else if (delay > 0) _gaugeLifespanHandle = After(delay, *rect, [this] { StartGaugeSlideOut(); });
    else StartGaugeSlideOut();
}

void GaugeSlide::StartGaugeSlideOut() {
    if (_gaugeSlideState == GaugeSlideState::SlidingOut || _gaugeSlideState == GaugeSlideState::Hidden) return;
    _gaugeSlideMotions.Kill();
    _gaugeSlideState = GaugeSlideState::SlidingOut;
    NotificationSlideTween::Out(_gaugeSlideMotions, rect, group, GaugeHiddenPosition(), outSeconds,
                                [this] { _gaugeSlideState = GaugeSlideState::Hidden; });
}

Vector2 GaugeSlide::GaugeHiddenPosition() const {
    constexpr float GAUGE_FALLBACK_SLIDE_DISTANCE = 1500;
    const Ref<Canvas> canvas = rect->RootCanvas();
    const float scale = rect->Owner().Parent()->WorldScale().x;
    if (!canvas || Approximately(scale, 0))
        return _gaugeShownPosition + Vector2(rect->AnchorMin().x < 0.5f ? -1 : 1, 0) * GAUGE_FALLBACK_SLIDE_DISTANCE;
    const Rect screen = RectTransform::Of(canvas->Owner())->WorldRect();
    Rect gauge = rect->WorldRect();
    gauge.x -= Displacement().x * scale;
    const bool leavesLeft = gauge.Center().x < screen.Center().x;
    const float way = Max(0, (leavesLeft ? gauge.Right() - screen.x : screen.Right() - gauge.x) / scale) + hiddenMargin;
    return _gaugeShownPosition + Vector2(leavesLeft ? -way : way, 0);
}

}  // namespace flumeway
