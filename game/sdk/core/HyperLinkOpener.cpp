/*
 * Turns a click's screen position into the label's own coordinates and opens the link found there.
 */
#include "game/sdk/core/HyperLinkOpener.h"

#include "engine/interface/Label.h"
#include "engine/system/Desktop.h"

namespace flumeway {

using namespace engine;

FIELDS(HyperLinkOpener)

void HyperLinkOpener::OnPointerClick(PointerEvent& event) {
    const Ref<Label> label = GetComponent<Label>();
    const RectTransform* const rectangle = RectTransform::Of(Owner());
    Vector2 place;
    // The place may be used only after ScreenToLocal has succeeded; otherwise the click is
    // ignored.
    if (!label || !rectangle || !rectangle->ScreenToLocal(event.position, place)) return;
    const std::string address(label->LinkAt(place));
    if (!address.empty()) Desktop::OpenLink(address);
}

}  // namespace flumeway
