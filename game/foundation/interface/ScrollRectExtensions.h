// Brings a place or an element of a scroll view into its middle, at once or over some time.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/ScrollView.h"

namespace flumeway {

struct ScrollRectExtensions {
    using View = engine::Ref<engine::ScrollView>;

    // Normalised positions. `focusPoint` is measured from the content's lower left corner.
    static engine::Vector2 CalculateFocusedScrollPosition(View scrollView, engine::Vector2 focusPoint);
    static engine::Vector2 CalculateFocusedScrollPosition(View scrollView, const engine::RectTransform& item);

    static void FocusAtPoint(View scrollView, engine::Vector2 focusPoint);
    static void FocusOnItem(View scrollView, const engine::RectTransform& item);
    // In unscaled time. A motion that still runs on the view stops where it is for a point, and jumps to its end for
    // an item.
    static void FocusAtPoint(View scrollView, engine::Vector2 focusPoint, float duration);
    static void FocusOnItem(View scrollView, const engine::RectTransform& item, float duration,
                            std::function<void()> onComplete = nullptr, engine::Ease ease = engine::Ease::Linear);
    static void CancelFocusMotion(View scrollView);    // without its completion action
    static void CompleteFocusMotion(View scrollView);  // with it
};

}  // namespace flumeway
