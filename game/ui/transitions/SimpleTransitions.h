// Fading, popping up, sliding between tabs, and views that slide in from a side or the top, stay and leave again.
#pragma once

#include "game/ui/transitions/UITransition.h"

namespace flumeway {

class UIFadeTransition : public UITransition {
    OBJECT_TYPE(UIFadeTransition, UITransition)

public:
    engine::TweenHandle InTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                     std::function<void()> onComplete) override;
    engine::TweenHandle OutTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                      std::function<void()> onComplete) override;
};

// For popups: the panel grows out of nothing while the rest fades in.
class UIPopupTransition : public UITransition {
    OBJECT_TYPE(UIPopupTransition, UITransition)

public:
    engine::TweenHandle InTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                     std::function<void()> onComplete) override;
    engine::TweenHandle OutTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                      std::function<void()> onComplete) override;

private:
    engine::TweenHandle Scale(engine::Ref<UIView> view, bool isIn, const std::function<void()>& onComplete) const;
};

// Places of the tabs that are left and entered; -1: none before.
struct UISlideTransitionParams : UITransitionParams {
    UISlideTransitionParams(int prevIndex, int nextIndex) : PrevIndex(prevIndex), NextIndex(nextIndex) {}
    const int PrevIndex, NextIndex;
};

// A tab to the right comes from the right while the old screen leaves to the left, and the reverse.
class UISlideTransition : public UITransition {
    OBJECT_TYPE(UISlideTransition, UITransition)

public:
    engine::Ease EaseType = engine::Ease::Linear;

    engine::TweenHandle InTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                     std::function<void()> onComplete) override;
    engine::TweenHandle OutTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                      std::function<void()> onComplete) override;
    static engine::Vector3 CalculateDirection(int prevIndex, int nextIndex);
};

// Where the view stands on the screen and beside it. Only their world x counts.
struct UISidePopUpTransitionParams : UITransitionParams {
    UISidePopUpTransitionParams(engine::Ref<engine::RectTransform> inPosition,
                                engine::Ref<engine::RectTransform> outPosition)
        : InPosition(inPosition), OutPosition(outPosition) {}
    const engine::Ref<engine::RectTransform> InPosition, OutPosition;
};

class UISidePopUpTransition : public UITransition {
    OBJECT_TYPE(UISidePopUpTransition, UITransition)

public:
    engine::Ease EaseType = engine::Ease::Linear;
    float ShowDuration = 2.5f;  // seconds until it leaves by itself; 0: it stays
    float StartDelay = 0.5f;

    engine::TweenHandle InTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                     std::function<void()> onComplete) override;
    engine::TweenHandle OutTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                      std::function<void()> onComplete) override;
};

// Only the places' world y counts.
struct UITopPopUpTransitionParams : UITransitionParams {
    UITopPopUpTransitionParams(engine::Ref<engine::RectTransform> inPosition,
                               engine::Ref<engine::RectTransform> outPosition, float showDuration,
                               std::function<void()> callBack)
        : InPosition(inPosition), OutPosition(outPosition), ShowDuration(showDuration), CallBack(std::move(callBack)) {}
    const engine::Ref<engine::RectTransform> InPosition, OutPosition;
    const float ShowDuration;        // seconds until it leaves by itself; 0: it stays
    std::function<void()> CallBack;  // when it has left, or has come to stay
};

// Moves as fast in slow motion as else.
class UITopPopUpTransition : public UITransition {
    OBJECT_TYPE(UITopPopUpTransition, UITransition)

public:
    engine::Ease EaseType = engine::Ease::Linear;
    float StartDelay = 0.5f;

    engine::TweenHandle InTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                     std::function<void()> onComplete) override;
    engine::TweenHandle OutTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                      std::function<void()> onComplete) override;
};

}  // namespace flumeway
