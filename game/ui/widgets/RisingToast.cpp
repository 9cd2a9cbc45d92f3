/*
 * Plays one motion at a time on its own object. Show and ShowAt set the text and choose a start;
 * Rise restarts from there, lifts the object, fades it and deactivates it.
 */
#include "game/ui/widgets/RisingToast.h"

#include "engine/interface/Canvas.h"

namespace flumeway {

using namespace engine;

FIELDS(RisingToast, text, rise)

void RisingToast::Show(std::string message) {
    // Kept from the first call, since each rise leaves the object higher.
    if (!rest) rest = RectTransform::Of(Owner())->AnchoredPosition();
    text->SetText(std::move(message));
    Rise(*rest, nullptr);
}

void RisingToast::ShowAt(Vector3 place, std::string message, std::function<void()> onGone) {
    const RectTransform& rect = *RectTransform::Of(Owner());
    text->SetText(std::move(message));
    Owner().SetPosition(place);
    // Read back after the world position is set, to clamp in the parent's units: a parent 1000
    // wide and a toast 200 wide leave x between -400 and 400.
    Vector2 from = rect.AnchoredPosition();
    const float room = (RectTransform::Of(*Owner().Parent())->Width() - rect.Width()) / 2;
    if (room > 0) from.x = Clamp(from.x, -room, room);
    Rise(from, std::move(onGone));
}

void RisingToast::Rise(Vector2 from, std::function<void()> onGone) {
    constexpr float RiseSeconds = 1, FadeSeconds = 0.5f;
    const Ref<RectTransform> rect = RectTransform::Of(Owner());
    const Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
    motion.Cancel();
    Owner().SetActive(true);
    rect->SetAnchoredPosition(from);
    group->alpha = 1;
    motion = Sequence()
                 .Append(Tween(from, from + Vector2(0, rise), RiseSeconds,
                               [=](Vector2 at) { rect->SetAnchoredPosition(at); })
                             .Ease(Ease::OutQuad))
                 .Append(Tween(1.0f, 0.0f, FadeSeconds, [=](float alpha) { group->alpha = alpha; }).Ease(Ease::OutQuad))
                 .OnComplete([=, this] {
                     // Cleared first, because deactivating calls Hide, which would complete this
                     // same motion again. The callback comes last, so it can show the toast anew.
                     motion = {};
                     Owner().SetActive(false);
                     if (onGone) onGone();
                 })
                 .Link(*this)
                 .Start();
}

}  // namespace flumeway
