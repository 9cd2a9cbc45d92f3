// Closes the loading cover's round hole over the screen, and opens it again. The game's time doesn't matter to it.
#pragma once

#include "game/ui/transitions/UITransition.h"

namespace flumeway {

class CircularTransition;

struct UILoadingTransitionParams : UITransitionParams {
    UILoadingTransitionParams(engine::Ref<CircularTransition> transition, bool inTransition, bool outTransition)
        : Transition(transition), InTransition(inTransition), OutTransition(outTransition) {}
    const engine::Ref<CircularTransition> Transition;
    const bool InTransition, OutTransition;  // false: closed, or open, in one step
};

class UILoadingTransition : public UITransition {
    OBJECT_TYPE(UILoadingTransition, UITransition)

public:
    static constexpr float OUT_START_INTERVAL = 0.1f;  // seconds before it opens

    engine::TweenHandle InTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                     std::function<void()> onComplete) override;
    engine::TweenHandle OutTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                      std::function<void()> onComplete) override;
};

}  // namespace flumeway
