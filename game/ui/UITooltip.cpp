#include "game/ui/UITooltip.h"

namespace flumeway {

using namespace engine;

FIELDS(UITooltip, descriptionToasterCanvasGroup, descriptionToasterDescriptionText, _duration)

void UITooltip::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance() || !descriptionToasterCanvasGroup) return;
    _descriptionToasterRectTransform = descriptionToasterCanvasGroup->GetComponent<RectTransform>();
    _tooltipHomeParent = descriptionToasterCanvasGroup->Owner().Parent();
}

bool UITooltip::IsShowing() const {
    return _descriptionToasterRectTransform && _descriptionToasterRectTransform->Owner().IsActive();
}

void UITooltip::ShowTooltip(const std::string& text, Ref<RectTransform> parent, Vector2 localPosition) {
    constexpr float MOVE_OFFSET_Y = 40;
    if (IsShowing() || !_descriptionToasterRectTransform) return;
    const Ref<RectTransform> tooltip = _descriptionToasterRectTransform;
    tooltip->Owner().SetActive(true);
    tooltip->Owner().SetParent(&parent->Owner(), false);
    tooltip->SetAnchoredPosition(localPosition);
    descriptionToasterCanvasGroup->alpha = 1;
    descriptionToasterDescriptionText->SetText(text);
    if (const Ref<Canvas> canvas = parent->RootCanvas()) {
        tooltip->Owner().SetParent(&canvas->Owner(), true);
        ClampInside(*canvas->GetComponent<RectTransform>());
    }
    const float from = tooltip->AnchoredPosition().y;
    _tooltipMotions.Track(Tween(from, from + MOVE_OFFSET_Y, _duration,
                                [=](float y) {
                                    tooltip->SetAnchoredPosition({tooltip->AnchoredPosition().x, y});
                                })
                              .Ease(Ease::OutQuad)
                              .Link(tooltip)
                              .OnComplete([this] { FadeOut(); })
                              .Start());
}

void UITooltip::FadeOut() {
    constexpr float FADE_OUT_DURATION = 0.5f;
    const Ref<CanvasGroup> group = descriptionToasterCanvasGroup;
    _tooltipMotions.Track(Tween(group->alpha, 0, FADE_OUT_DURATION, [=](float alpha) { group->alpha = alpha; })
                              .Ease(Ease::OutQuad)
                              .Link(group)
                              .OnComplete([this] { HideTooltip(); })
                              .Start());
}

void UITooltip::ClampInside(RectTransform& container) const {
    constexpr float SCREEN_EDGE_PADDING = 12;
    Layout::RebuildNow(*_descriptionToasterRectTransform);
    const Bounds bounds = container.RelativeBounds(_descriptionToasterRectTransform->Owner());
    const Rect room = container.GetRect();
    const auto shift = [](float low, float high, float roomLow, float roomHigh) {
        return low < roomLow + SCREEN_EDGE_PADDING     ? roomLow + SCREEN_EDGE_PADDING - low
               : high > roomHigh - SCREEN_EDGE_PADDING ? roomHigh - SCREEN_EDGE_PADDING - high
                                                       : 0;
    };
    const Vector3 low = bounds.Min(), high = bounds.Max();
    const Vector2 inwards{shift(low.x, high.x, room.x, room.Right()), shift(low.y, high.y, room.y, room.Top())};
    _descriptionToasterRectTransform->SetAnchoredPosition(_descriptionToasterRectTransform->AnchoredPosition() +
                                                          inwards);
}

void UITooltip::HideTooltip() {
    if (!_descriptionToasterRectTransform) return;
    _descriptionToasterRectTransform->Owner().SetActive(false);
    if (_tooltipHomeParent) _descriptionToasterRectTransform->Owner().SetParent(_tooltipHomeParent.Get(), false);
}

}  // namespace flumeway
