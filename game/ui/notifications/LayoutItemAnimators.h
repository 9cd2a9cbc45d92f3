// How items of an AnimatedVerticalLayout come and go: by the states of an animator, or by sliding and fading.
#pragma once

#include "engine/picture/Animator.h"
#include "game/foundation/motion/MotionGroup.h"

namespace engine {
class CanvasGroup;
class RectTransform;
}  // namespace engine

namespace flumeway {

class ILayoutItemAnimator {
public:
    using Item = engine::Ref<engine::RectTransform>;
    virtual ~ILayoutItemAnimator() = default;
    virtual bool IsHiding() const = 0;  // it has begun to
    virtual void Setup(std::function<void()> onHideComplete) = 0;
    virtual void AnimateIn(Item item, engine::Vector2 targetPosition) = 0;  // and starts its visible time
    virtual void AnimateOut(Item item) = 0;
    virtual void ResetHide(Item item) = 0;  // its visible time begins anew
};

// Wants the triggers "Show" and "Hide", and an event at the end of the hiding that calls OnComplete: without it the
// item never comes back to its layout.
class AnimatedLayoutItemAnimator : public engine::Component, public ILayoutItemAnimator {
    COMPONENT_TYPE(AnimatedLayoutItemAnimator, engine::Component)

public:
    float _visibilityDuration = 0;  // seconds; 0: until it is told to leave
    engine::Ref<engine::Animator> _animator;
    bool _isPersistent = false;  // its layout keeps it, so it is never handed back

    void OnComplete();
    bool IsHiding() const override { return _isHiding; }
    void Setup(std::function<void()> onHideComplete) override { _onHideComplete = std::move(onHideComplete); }
    void AnimateIn(Item item, engine::Vector2 targetPosition) override;
    void AnimateOut(Item item) override;
    void ResetHide(Item item) override;

private:
    void Fire(engine::NameId trigger);
    void StartLifeSpan(Item item);
    bool _isHiding = false, _isShowing = false;
    std::function<void()> _onHideComplete;
    engine::TweenHandle _lifeSpanHandle;
};

enum class SlideDirection { Left = 0, Right = 1, Top = 2, Bottom = 3 };
ENUM_NAMES(SlideDirection, Left, Right, Top, Bottom)

class SlideLayoutItemAnimator : public engine::Component, public ILayoutItemAnimator {
    COMPONENT_TYPE(SlideLayoutItemAnimator, engine::Component)

public:
    engine::Ref<engine::CanvasGroup> _canvasGroup;
    float _animationDuration = 0.5f;  // seconds
    float _visibilityDuration = 0;    // with the way in; 0: until it is told to leave
    SlideDirection slideInDirection = SlideDirection::Left, slideOutDirection = SlideDirection::Left;

    bool IsHiding() const override { return _isHiding; }
    void Setup(std::function<void()> onHideComplete) override { _onHideComplete = std::move(onHideComplete); }
    void AnimateIn(Item item, engine::Vector2 targetPosition) override;
    void AnimateOut(Item item) override;
    void ResetHide(Item item) override;

protected:
    void OnDisable() override { _motions.Kill(); }

private:
    void StartLifeSpan(Item item);
    MotionGroup _motions;  // its ways, and the timer of its visible time
    bool _isHiding = false;
    std::function<void()> _onHideComplete;
};

// The ways of an item that slides and fades. The motions end with the item.
struct NotificationSlideTween {
    using Item = ILayoutItemAnimator::Item;
    using Group = engine::Ref<engine::CanvasGroup>;
    static void In(MotionGroup& motions, Item item, Group group, engine::Vector2 start, engine::Vector2 target,
                   float startAlpha, float duration, std::function<void()> onComplete = nullptr);
    static void Out(MotionGroup& motions, Item item, Group group, engine::Vector2 exit, float duration,
                    std::function<void()> onComplete = nullptr);
};

}  // namespace flumeway
