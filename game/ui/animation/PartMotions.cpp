#include "game/ui/animation/PartMotions.h"

namespace flumeway {

using namespace engine;

Tween PartMotions::Scale(Part part, float from, float to, float seconds) {
    return Scale(part, Vector3::One() * from, Vector3::One() * to, seconds);
}

Tween PartMotions::Scale(Part part, Vector3 from, Vector3 to, float seconds) {
    return Tween(from, to, seconds, [=](Vector3 scale) { part->SetLocalScale(scale); }).Link(part);
}

Tween PartMotions::Move(Ref<RectTransform> part, Vector2 from, Vector2 to, float seconds) {
    return Tween(from, to, seconds, [=](Vector2 place) { part->SetAnchoredPosition(place); }).Link(part);
}

Tween PartMotions::MoveY(Part part, float by, float seconds) {
    const Ref<RectTransform> rect = RectTransform::Of(*part);
    return Move(rect, rect->AnchoredPosition(), rect->AnchoredPosition() + Vector2(0, by), seconds);
}

Tween PartMotions::Fade(Ref<CanvasGroup> group, float from, float to, float seconds) {
    return Tween(from, to, seconds, [=](float alpha) { group->alpha = alpha; }).Link(group);
}

Tween PartMotions::Fade(Ref<Graphic> graphic, float from, float to, float seconds) {
    return Tween(from, to, seconds, [=](float alpha) { graphic->SetAlpha(alpha); }).Link(graphic);
}

}  // namespace flumeway
