#include "game/ui/transitions/SimpleTransitions.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "game/foundation/motion/Motions.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(UIFadeTransition)
FIELDS(UIPopupTransition)
FIELDS(UISlideTransition, EaseType)
FIELDS(UISidePopUpTransition, EaseType, ShowDuration, StartDelay)
FIELDS(UITopPopUpTransition, EaseType, StartDelay)

namespace {

Tween AlphaTo(const Ref<UIView>& view, float alpha, float seconds) {
    const Ref<CanvasGroup> group = view->GetCanvasGroup();
    return Tween::To([=] { return group ? group->alpha : alpha; }, alpha, seconds,
                     [=](float value) {
                         if (group) group->alpha = value;
                     });
}

Tween MoveX(const Ref<UIView>& view, float from, float to, float seconds) {
    return Tween(from, to, seconds, [target = Ref(&view->Owner())](float x) { SafeMotionBind::POSITION_X(x, target); });
}
Tween MoveY(const Ref<UIView>& view, float from, float to, float seconds) {
    return Tween(from, to, seconds, [target = Ref(&view->Owner())](float y) { SafeMotionBind::POSITION_Y(y, target); });
}

TweenHandle Run(Tween& tween, const std::function<void()>& onComplete) {
    if (onComplete) tween.OnComplete(onComplete);
    return tween.Start();
}
TweenHandle Run(Sequence& sequence, const std::function<void()>& onComplete) {
    if (onComplete) sequence.OnComplete(onComplete);
    return sequence.Start();
}

}  // namespace

TweenHandle UIFadeTransition::InTransition(Ref<UIView> view, TransitionParams, std::function<void()> onComplete) {
    Tween fade = AlphaTo(view, 1, Duration);
    return Run(fade, onComplete);
}
TweenHandle UIFadeTransition::OutTransition(Ref<UIView> view, TransitionParams, std::function<void()> onComplete) {
    Tween fade = AlphaTo(view, 0, Duration);
    return Run(fade, onComplete);
}

TweenHandle UIPopupTransition::Scale(Ref<UIView> view, bool isIn, const std::function<void()>& onComplete) const {
    const UIPopup* const popup = dynamic_cast<const UIPopup*>(view.Get());
    if (!popup) {
        Log::Warning("View {0} is not a UIPopup", view ? view->Owner().Name() : "none");
        return Skip(onComplete);
    }
    const Ref<SceneObject> panel = popup->Popup ? &popup->Popup->Owner() : nullptr;
    const Vector3 to = isIn ? Vector3::One() : Vector3::Zero();
    Tween scale = Tween::To([=] { return panel ? panel->LocalScale() : to; }, to, Duration,
                            [=](Vector3 value) { SafeMotionBind::LOCAL_SCALE(value, panel); });
    if (isIn) SafeMotionBind::LOCAL_SCALE(Vector3::Zero(), panel);
    Sequence sequence;
    sequence.Append(scale.Ease(isIn ? Ease::OutBack : Ease::InSine)).Join(AlphaTo(view, isIn ? 1.0f : 0.0f, Duration));
    return Run(sequence, onComplete);
}
TweenHandle UIPopupTransition::InTransition(Ref<UIView> view, TransitionParams, std::function<void()> onComplete) {
    return Scale(view, true, onComplete);
}
TweenHandle UIPopupTransition::OutTransition(Ref<UIView> view, TransitionParams, std::function<void()> onComplete) {
    return Scale(view, false, onComplete);
}

Vector3 UISlideTransition::CalculateDirection(int prevIndex, int nextIndex) {
    return {float(nextIndex > prevIndex) - float(nextIndex < prevIndex), 0, 0};
}
TweenHandle UISlideTransition::InTransition(Ref<UIView> view, TransitionParams transitionParams,
                                            std::function<void()> onComplete) {
    const UISlideTransitionParams* const tabs = ParamsAs<UISlideTransitionParams>(transitionParams, onComplete);
    if (!tabs) return {};
    ShowFully(view);
    const Vector3 anchor = UIManager::Instance()->Owner().Position();
    const Vector3 from = anchor + CalculateDirection(tabs->PrevIndex, tabs->NextIndex) * float(Screen::Width());
    view->Owner().SetPosition(tabs->PrevIndex == -1 ? anchor : from);
    Tween slide = tabs->PrevIndex == -1 ? Tween(Duration) : MoveX(view, from.x, anchor.x, Duration);
    return Run(slide.Ease(EaseType), onComplete);
}
TweenHandle UISlideTransition::OutTransition(Ref<UIView> view, TransitionParams transitionParams,
                                             std::function<void()> onComplete) {
    const UISlideTransitionParams* const tabs = ParamsAs<UISlideTransitionParams>(transitionParams, onComplete);
    if (!tabs) return {};
    ShowFully(view);
    const Vector3 target = UIManager::Instance()->Owner().Position() -
                           CalculateDirection(tabs->PrevIndex, tabs->NextIndex) * float(Screen::Width());
    if (tabs->PrevIndex == -1) view->Owner().SetPosition(target);
    Tween slide = tabs->PrevIndex == -1 ? Tween(Duration) : MoveX(view, view->Owner().Position().x, target.x, Duration);
    return Run(slide.Ease(EaseType), onComplete);
}

TweenHandle UISidePopUpTransition::InTransition(Ref<UIView> view, TransitionParams transitionParams,
                                                std::function<void()> onComplete) {
    const auto* const places = ParamsAs<UISidePopUpTransitionParams>(transitionParams, onComplete);
    if (!places) return {};
    ShowFully(view);
    const Vector3 out = places->OutPosition->Owner().Position();
    const float in = places->InPosition->Owner().Position().x;
    view->Owner().SetPosition(out);
    Tween come = MoveX(view, out.x, in, Duration).Ease(EaseType).Delay(StartDelay);
    if (ShowDuration == 0) return Run(come, onComplete);
    Sequence sequence;
    sequence.Append(come).Append(MoveX(view, in, out.x, Duration).Ease(EaseType).Delay(ShowDuration));
    return Run(sequence, onComplete);
}
TweenHandle UISidePopUpTransition::OutTransition(Ref<UIView> view, TransitionParams transitionParams,
                                                 std::function<void()> onComplete) {
    const auto* const places = ParamsAs<UISidePopUpTransitionParams>(transitionParams, onComplete);
    if (!places) return {};
    ShowFully(view);
    const Vector3 in = places->InPosition->Owner().Position();
    view->Owner().SetPosition(in);
    Tween leave =
        MoveX(view, in.x, places->OutPosition->Owner().Position().x, Duration).Ease(EaseType).Delay(ShowDuration);
    return Run(leave, onComplete);
}

TweenHandle UITopPopUpTransition::InTransition(Ref<UIView> view, TransitionParams transitionParams,
                                               std::function<void()> onComplete) {
    const auto* const places = ParamsAs<UITopPopUpTransitionParams>(transitionParams, onComplete);
    if (!places) return {};
    ShowFully(view);
    const Vector3 rest = places->InPosition->Owner().Position(), out = places->OutPosition->Owner().Position();
    const float seconds = Duration * Time::Scale(), in = rest.y;
    view->Owner().SetPosition({rest.x, out.y, out.z});
    Tween come = MoveY(view, out.y, in, seconds).Ease(EaseType).Delay(StartDelay);
    Sequence sequence;
    if (places->ShowDuration == 0) {
        if (places->CallBack) come.OnComplete(places->CallBack);
        sequence.Append(come);
    } else {
        Tween leave = MoveY(view, in, out.y, seconds).Ease(EaseType);
        if (places->CallBack) leave.OnComplete(places->CallBack);
        sequence.Append(come).Interval(places->ShowDuration).Append(leave);
    }
    return Run(sequence, onComplete);
}
TweenHandle UITopPopUpTransition::OutTransition(Ref<UIView> view, TransitionParams transitionParams,
                                                std::function<void()> onComplete) {
    const auto* const places = ParamsAs<UITopPopUpTransitionParams>(transitionParams, onComplete);
    if (!places) return {};
    Sequence sequence;
    sequence.Interval(places->ShowDuration)
        .Append(
            MoveY(view, view->Owner().Position().y, places->OutPosition->Owner().Position().y, Duration * Time::Scale())
                .Ease(EaseType));
    return Run(sequence, onComplete);
}

}  // namespace flumeway
