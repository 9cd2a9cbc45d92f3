/*
 * Moves items of a layout in and out in two ways, by animator triggers or by tweens of position
 * and alpha. In both, AnimateIn places the item and starts a timer if it has a visible time, and
 * the timer ends in AnimateOut, which the owner may also call itself. The callback given to Setup
 * tells the owner that the item is gone, so Setup has to come before the first hiding. _isHiding
 * makes a second AnimateOut do nothing until the item is brought in again.
 */
#include "game/ui/notifications/LayoutItemAnimators.h"

#include "engine/interface/Canvas.h"

namespace flumeway {

using namespace engine;

FIELDS(AnimatedLayoutItemAnimator, _visibilityDuration, _animator, _isPersistent)
METHODS(AnimatedLayoutItemAnimator, OnComplete)
FIELDS(SlideLayoutItemAnimator, _canvasGroup, _animationDuration, _visibilityDuration, slideInDirection,
       slideOutDirection)

namespace {

const NameId ShowTrigger("Show"), HideTrigger("Hide");

// Gives null without an item, without a parent, or if the parent has no rectangle. Callers take
// that as a sign that nothing can be animated.
RectTransform* ParentOf(const Ref<RectTransform>& item) {
    const Ref<SceneObject> parent = item ? item->Owner().Parent() : nullptr;
    return parent ? RectTransform::Of(*parent) : nullptr;
}

// Outside the parent's rectangle, on the side that it comes from or goes to.
Vector2 Beside(const RectTransform& parent, SlideDirection direction, Vector2 place) {
    // Only one coordinate changes, so the item moves in a straight line. In a parent 400 wide, an
    // item for (0, -50) that comes from the left starts at (-400, -50).
    const Vector2 size = parent.Size();
    switch (direction) {
        case SlideDirection::Left: return {-size.x, place.y};
        case SlideDirection::Right: return {size.x, place.y};
        case SlideDirection::Top: return {place.x, size.y};
        case SlideDirection::Bottom: return {place.x, -size.y};
    }
    return place;
}

}  // namespace

// By an animator.

void AnimatedLayoutItemAnimator::AnimateIn(Item item, Vector2 targetPosition) {
    // A repeated call while the item is up neither fires the trigger again nor extends its time.
    // Only AnimateOut opens the way for the next one.
    if (!ParentOf(item) || _isShowing) return;
    if (_isPersistent) _lifeSpanHandle.Cancel();
    _isHiding = false;
    _isShowing = true;
    item->Owner().SetAsLastSibling();
    item->SetAnchoredPosition(targetPosition);
    Fire(ShowTrigger);
    if (_visibilityDuration > 0) StartLifeSpan(item);
}

void AnimatedLayoutItemAnimator::AnimateOut(Item item) {
    if (_isHiding) return;
    _isShowing = false;
    _isHiding = true;
    // The item may be told to leave before its time is up, and the timer must not fire later into
    // a new showing.
    _lifeSpanHandle.Cancel();
    // With a parent, the end is reported later through OnComplete. Without one no animation is
    // started, so the callback runs at once.
    if (ParentOf(item)) Fire(HideTrigger);
    else if (_onHideComplete) _onHideComplete();
}

void AnimatedLayoutItemAnimator::ResetHide(Item item) {
    _lifeSpanHandle.Cancel();
    StartLifeSpan(item);
}

void AnimatedLayoutItemAnimator::StartLifeSpan(Item item) {
    // The tween is linked to this component because the lambda holds a bare this.
    _lifeSpanHandle = Tween(_visibilityDuration).Link(*this).OnComplete([this, item] { AnimateOut(item); }).Start();
}

void AnimatedLayoutItemAnimator::Fire(NameId trigger) {
    if (_animator && _animator->HasController()) _animator->SetTrigger(trigger);
}

void AnimatedLayoutItemAnimator::OnComplete() {
    if (!_isPersistent && _onHideComplete) _onHideComplete();
}

// By sliding.

void SlideLayoutItemAnimator::AnimateIn(Item item, Vector2 targetPosition) {
    const RectTransform* const parent = ParentOf(item);
    if (!parent) return;
    // An earlier slide and the timer of the visible time are in the same group, and either would
    // work against the new way in.
    _motions.Kill();
    _isHiding = false;
    item->Owner().SetAsLastSibling();
    const Vector2 start = Beside(*parent, slideInDirection, targetPosition);
    item->SetAnchoredPosition(start);
    // Set at once, so that the item is not seen at full strength before the fade begins.
    _canvasGroup->alpha = 0;
    NotificationSlideTween::In(_motions, item, _canvasGroup, start, targetPosition, 0, _animationDuration);
    // The timer runs alongside the slide: 3 seconds visible with a slide of 0.5 leave 2.5 at rest.
    if (_visibilityDuration > 0) StartLifeSpan(item);
}

void SlideLayoutItemAnimator::AnimateOut(Item item) {
    // Sets the flag and tests its old value in one step, so the callback is not started twice.
    if (std::exchange(_isHiding, true)) return;
    _motions.Kill();
    if (const RectTransform* const parent = ParentOf(item)) {
        // The exit is taken from where the item is now, which may be halfway through its way in or
        // while it makes room.
        const Vector2 exit = Beside(*parent, slideOutDirection, item->AnchoredPosition());
        NotificationSlideTween::Out(_motions, item, _canvasGroup, exit, _animationDuration, _onHideComplete);
    } else if (_onHideComplete) {
        // There is nothing to slide in, but the owner still has to hear that the item is done.
        _onHideComplete();
    }
}

void SlideLayoutItemAnimator::ResetHide(Item item) {
    _motions.Kill();
    StartLifeSpan(item);
}

void SlideLayoutItemAnimator::StartLifeSpan(Item item) {
    _motions.Track(Tween(_visibilityDuration).Link(*this).OnComplete([this, item] { AnimateOut(item); }).Start());
}

void NotificationSlideTween::In(MotionGroup& motions, Item item, Group group, Vector2 start, Vector2 target,
                                float startAlpha, float duration, std::function<void()> onComplete) {
    Tween way(start, target, duration, [item](Vector2 place) { item->SetAnchoredPosition(place); });
    // The callback hangs on the movement alone. The fade has the same duration and needs none of
    // its own.
    if (onComplete) way.OnComplete(std::move(onComplete));
    motions.Track(way.Ease(Ease::OutQuad).Link(item).Start());
    motions.Track(Tween(startAlpha, 1, duration, [group](float alpha) { group->alpha = alpha; })
                      .Ease(Ease::OutQuad)
                      .Link(group)
                      .Start());
}

void NotificationSlideTween::Out(MotionGroup& motions, Item item, Group group, Vector2 exit, float duration,
                                 std::function<void()> onComplete) {
    // Position and alpha start from their present values, so an item caught at alpha 0.6 fades
    // from there without a jump.
    Tween way(item->AnchoredPosition(), exit, duration, [item](Vector2 place) { item->SetAnchoredPosition(place); });
    if (onComplete) way.OnComplete(std::move(onComplete));
    motions.Track(way.Ease(Ease::InQuad).Link(item).Start());
    motions.Track(Tween(group->alpha, 0, duration, [group](float alpha) { group->alpha = alpha; })
                      .Ease(Ease::InQuad)
                      .Link(group)
                      .Start());
}

}  // namespace flumeway
