#include "game/foundation/interface/ScrollRectExtensions.h"

#include "engine/core/Static.h"

#include <unordered_map>

namespace flumeway {

using namespace engine;

namespace {

Static<std::unordered_map<ObjectId, TweenHandle>> focusMotions;

TweenHandle TakeMotion(const Ref<ScrollView>& view) {
    const auto found = focusMotions->find(view.GetKey().id);
    if (found == focusMotions->end()) return {};
    const TweenHandle motion = found->second;
    focusMotions->erase(found);
    return motion;
}

void StartFocusMotion(const Ref<ScrollView>& view, Vector2 target, float duration, Ease ease,
                      std::function<void()> onComplete) {
    Tween motion(view->NormalizedPosition(), target, duration,
                 [view](Vector2 place) { view->SetNormalizedPosition(place); });
    motion.Ease(ease).Unscaled().Link(view);
    if (onComplete) motion.OnComplete(std::move(onComplete));
    (*focusMotions)[view.GetKey().id] = motion.Start();
}

}  // namespace

Vector2 ScrollRectExtensions::CalculateFocusedScrollPosition(View scrollView, Vector2 focusPoint) {
    const Vector3 scale = scrollView->content->Owner().LocalScale();
    const Vector2 content = scrollView->content->Size() * scale.XY(), viewport = scrollView->Viewport().Size();
    Vector2 position = scrollView->NormalizedPosition();
    if (scrollView->horizontal && viewport.x < content.x)
        position.x = Clamp01((focusPoint.x * scale.x - viewport.x * 0.5f) / (content.x - viewport.x));
    if (scrollView->vertical && viewport.y < content.y)
        position.y = Clamp01((focusPoint.y * scale.y - viewport.y * 0.5f) / (content.y - viewport.y));
    return position;
}

Vector2 ScrollRectExtensions::CalculateFocusedScrollPosition(View scrollView, const RectTransform& item) {
    const RectTransform& content = *scrollView->content;
    const Vector3 middle = item.Owner().ToWorld(Vector3(item.GetRect().Center()));
    return CalculateFocusedScrollPosition(scrollView,
                                          content.Owner().ToLocal(middle).XY() + content.Size() * content.Pivot());
}

void ScrollRectExtensions::FocusAtPoint(View scrollView, Vector2 focusPoint) {
    scrollView->SetNormalizedPosition(CalculateFocusedScrollPosition(scrollView, focusPoint));
}
void ScrollRectExtensions::FocusOnItem(View scrollView, const RectTransform& item) {
    scrollView->SetNormalizedPosition(CalculateFocusedScrollPosition(scrollView, item));
}
void ScrollRectExtensions::FocusAtPoint(View scrollView, Vector2 focusPoint, float duration) {
    CancelFocusMotion(scrollView);
    StartFocusMotion(scrollView, CalculateFocusedScrollPosition(scrollView, focusPoint), duration, Ease::Linear,
                     nullptr);
}
void ScrollRectExtensions::FocusOnItem(View scrollView, const RectTransform& item, float duration,
                                       std::function<void()> onComplete, Ease ease) {
    CompleteFocusMotion(scrollView);
    StartFocusMotion(scrollView, CalculateFocusedScrollPosition(scrollView, item), duration, ease,
                     std::move(onComplete));
}

void ScrollRectExtensions::CancelFocusMotion(View scrollView) { TakeMotion(scrollView).Cancel(); }
void ScrollRectExtensions::CompleteFocusMotion(View scrollView) { TakeMotion(scrollView).Complete(); }

}  // namespace flumeway
