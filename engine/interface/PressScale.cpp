/*
 * Shrinks the object on press and springs it back on release through a scale beyond its own. Both
 * are tweens in unscaled time, and a new one replaces the one running. Disabling puts the own
 * scale back at once.
 */
#include "engine/interface/PressScale.h"

#include "engine/interface/Selectable.h"

namespace engine {

FIELDS(PressScale, pressed, released, duration)

Tween PressScale::To(float scale) {
    const Ref<SceneObject> object = &Owner();
    return Tween::To([=] { return object->LocalScale(); }, own * scale, duration,
                     [=](Vector3 value) { object->SetLocalScale(value); })
        .Ease(Ease::InOutSine);
}

void PressScale::OnPointerDown(PointerEvent&) {
    const Ref<Selectable> selectable = GetComponent<Selectable>();
    if (isDown || (selectable && !selectable->IsInteractable())) return;
    isDown = true;
    // A press during the spring back keeps the stored scale; reading it then could take 1.05 for
    // the true size.
    if (!motion.IsActive()) own = Owner().LocalScale();
    motion.Cancel();
    motion = To(pressed).Unscaled().Link(Owner()).Start();
}

void PressScale::OnPointerUp(PointerEvent&) {
    if (!std::exchange(isDown, false)) return;
    motion.Cancel();
    motion = Sequence().Append(To(released)).Append(To(1)).Unscaled().Link(Owner()).Start();
}

void PressScale::OnDisable() {
    if (!isDown && !motion.IsActive()) return;
    isDown = false;
    motion.Cancel();
    Owner().SetLocalScale(own);
}

}  // namespace engine
