#include "game/ui/transitions/UILoadingTransition.h"

#include "game/foundation/interface/CircularTransition.h"

namespace flumeway {

using namespace engine;

FIELDS(UILoadingTransition)

namespace {

Tween MoveTo(const Ref<CircularTransition>& wipe, float from, float to, float seconds) {
    return Tween(from, to, seconds, [=](float value) {
        if (wipe) wipe->SetValue(value);
    });
}

}  // namespace

TweenHandle UILoadingTransition::InTransition(Ref<UIView> view, TransitionParams transitionParams,
                                              std::function<void()> onComplete) {
    const auto* const params = ParamsAs<UILoadingTransitionParams>(transitionParams, onComplete);
    if (!params) return {};
    ShowFully(view);
    // From where the hole stands: a cover that is called back before it has opened must not flash open.
    const float from = params->Transition ? params->Transition->Value : 1;
    Tween motion =
        MoveTo(params->Transition, from, 0, params->InTransition ? Duration * from : 0).Ease(Ease::OutSine).Unscaled();
    if (onComplete) motion.OnComplete(onComplete);
    return motion.Start();
}
TweenHandle UILoadingTransition::OutTransition(Ref<UIView> view, TransitionParams transitionParams,
                                               std::function<void()> onComplete) {
    const auto* const params = ParamsAs<UILoadingTransitionParams>(transitionParams, onComplete);
    if (!params) return {};
    ShowFully(view);
    if (params->Transition) params->Transition->SetValue(0);
    Sequence motion;
    motion.Interval(OUT_START_INTERVAL)
        .Append(MoveTo(params->Transition, 0, 1, params->OutTransition ? Duration : 0).Ease(Ease::InSine))
        .Unscaled();
    if (onComplete) motion.OnComplete(onComplete);
    return motion.Start();
}

}  // namespace flumeway
