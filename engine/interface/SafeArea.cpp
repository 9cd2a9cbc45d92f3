/*
 * Keeps the anchors at the safe area's edges, as shares of the screen, and refits when the area or
 * the screen size differs from the last fit, tested each frame.
 */
#include "engine/interface/SafeArea.h"

#include "engine/input/Screen.h"

namespace engine {

FIELDS(SafeArea, top, bottom, left, right)

void SafeArea::Fit() {
    const Rect area = Screen::SafeArea();
    const Vector2 screen = Screen::Size();
    if (area == fitted && screen == fittedScreen) return;
    fitted = area;
    fittedScreen = screen;
    if (RectTransform* const rect = RectTransform::Of(Owner())) {
        rect->SetAnchors({left ? area.x / screen.x : 0, bottom ? area.y / screen.y : 0},
                         {right ? area.Right() / screen.x : 1, top ? area.Top() / screen.y : 1});
        rect->SetOffsetMin({});
        rect->SetOffsetMax({});
    }
    Refreshed.Raise();
}
void SafeArea::OnEnable() { Fit(); }
void SafeArea::OnFrame() { Fit(); }

float SafeArea::TopBandHeight() const {
    const RectTransform* const rect = RectTransform::Of(Owner());
    const float scale = Owner().WorldScale().y;
    // Pixels above the area become units: 100 pixels at a world scale of 2 are 50 units.
    return rect && scale > 0 ? (Screen::Size().y - Screen::SafeArea().Top()) / scale : 0;
}

}  // namespace engine
