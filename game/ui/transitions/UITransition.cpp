#include "game/ui/transitions/UITransition.h"

#include "engine/core/Log.h"

namespace flumeway {

using namespace engine;

FIELDS(UITransition, Duration)

TweenHandle UITransition::InTransition(Ref<UIView>, TransitionParams, std::function<void()> onComplete) {
    return Skip(onComplete);
}
TweenHandle UITransition::OutTransition(Ref<UIView>, TransitionParams, std::function<void()> onComplete) {
    return Skip(onComplete);
}

TweenHandle UITransition::Skip(const std::function<void()>& onComplete) {
    if (onComplete) onComplete();
    return {};
}
void UITransition::RefuseParams(const std::function<void()>& onComplete) const {
    Log::Warning("Wrong transition params passed to {0}", GetType().name);
    Skip(onComplete);
}

void ShowFully(const Ref<UIView>& view) {
    if (const Ref<CanvasGroup> group = view->GetCanvasGroup()) group->alpha = 1;
}

}  // namespace flumeway
