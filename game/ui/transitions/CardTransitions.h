// Flights of cards and packs from one place of the interface to another. They belong to no view: the caller names what
// flies, and ends the motion when that is no longer wanted.
#pragma once

#include "engine/interface/RectTransform.h"
#include "game/ui/transitions/UITransition.h"

namespace flumeway {

struct UIFlightParams : UITransitionParams {
    using Rectangle = engine::Ref<engine::RectTransform>;
    UIFlightParams(Rectangle thisRect, Rectangle startRect, Rectangle endRect, engine::Vector3 endScale)
        : ThisRect(thisRect), StartRect(startRect), EndRect(endRect), EndScale(endScale) {}

    const Rectangle ThisRect;   // flies
    const Rectangle StartRect;  // its place and scale at the start; may be itself
    const Rectangle EndRect;
    const engine::Vector3 EndScale;
};

enum class DGScaleMode { Join = 0, Append = 1 };  // with the step before, or after it
ENUM_NAMES(DGScaleMode, Join, Append)

// Moves a card, and then straightens it, or tilts it on its way and settles it on another tilt.
class UICardRevealTransition : public UITransition {
    OBJECT_TYPE(UICardRevealTransition, UITransition)

public:
    struct UICardTransitionParams : UIFlightParams {
        using UIFlightParams::UIFlightParams;
    };

    engine::Ease moveEaseType = engine::Ease::OutElastic;
    engine::Ease scaleEaseType = engine::Ease::OutElastic;
    DGScaleMode dGScaleMode = DGScaleMode::Join;
    float scaleDelay = 0, moveDelay = 0;  // kept for designers; they delay nothing
    bool shake = false;
    float shakeStrenght = 0;  // units
    int shakeVibrato = 0;
    float shakeDuration = 0;  // seconds, also of the last tilt
    bool rotate = false;
    float rotationAngle = 0;  // degrees about y

    engine::TweenHandle InTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                     std::function<void()> onComplete) override;
    static engine::Vector3 ShortestEuler(engine::Vector3 from, engine::Vector3 to);  // `to`, by the shorter way round
};

// Moves and scales, and then waits.
class UIPackTransition : public UITransition {
    OBJECT_TYPE(UIPackTransition, UITransition)

public:
    struct UICardTransitionParams : UIFlightParams {
        using UIFlightParams::UIFlightParams;
    };

    engine::Ease moveEaseType = engine::Ease::OutElastic;
    engine::Ease scaleEaseType = engine::Ease::OutElastic;
    float scaleDelay = 0, moveDelay = 0;  // kept for designers; they delay nothing
    float endDelay = 0;                   // seconds

    engine::TweenHandle InTransition(engine::Ref<UIView> view, TransitionParams transitionParams,
                                     std::function<void()> onComplete) override;
};

// By either of the two, with the record that it takes. Without a transition the flight is over at once.
engine::TweenHandle Fly(const engine::Ref<UITransition>& transition, const UIFlightParams& flight,
                        std::function<void()> onComplete);

}  // namespace flumeway
