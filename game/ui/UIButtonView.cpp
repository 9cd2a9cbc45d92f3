#include "game/ui/UIButtonView.h"

#include "engine/interface/Selectable.h"
#include "game/ui/IUIAnimation.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(UIButtonViewSettings, RaycastPadding, ScaleDuration, ShrinkScale, ReleaseScale, FIELD_AS(ScaleEase, "Ease"),
       Haptic, SFX)
FIELDS(UIButtonView, Settings, Lock)

// By the first frame the button may have begun to grow out of nothing.
void UIButtonView::OnCreate() { originalScale = Owner().LocalScale(); }

void UIButtonView::OnStart() {
    if (Lock) lockedStateOriginalPosition = Lock->Owner().LocalPosition();
    const Ref<Selectable> selectable = GetComponent<Selectable>();
    const Ref<Graphic> graphic = selectable ? selectable->TargetGraphic() : nullptr;
    if (graphic && Settings) graphic->SetRaycastPadding(Settings->RaycastPadding);
}

void UIButtonView::OnDisable() {  // in the middle of a press no release comes any more
    if (!std::exchange(isPointerDown, false)) return _scaleMotion.Complete();  // or it would grow what is hidden
    StopAnimation();
    Owner().SetLocalScale(originalScale);
}

bool UIButtonView::IsValidTarget() const {
    if (!Settings) {
        Log::Error("UIButtonView {0}: No settings assigned!", Owner().Name());
        return false;
    }
    const Ref<Selectable> selectable = GetComponent<Selectable>();
    const Toggle* const toggle = dynamic_cast<const Toggle*>(selectable.Get());
    return !selectable || (selectable->IsInteractable() && !(toggle && toggle->IsOn()));
}

void UIButtonView::OnPointerDown(PointerEvent&) {
    if (isPointerDown || !IsValidTarget()) return;
    StopAnimation();
    _scaleMotion = ScaleTo(Settings->ShrinkScale).Start();
    isPointerDown = true;
}

void UIButtonView::OnPointerUp(PointerEvent& event) {
    const bool isClick = isPointerEnter && !event.isDragging;
    if (isPointerDown && IsValidTarget()) {
        isPointerDown = false;
        SpringBack();
        if (!isClick) return;
        HapticManager::Apply(Settings->Haptic);
        AudioLibrary::PlaySFX(Settings->SFX);
        return;
    }
    const Ref<Selectable> selectable = GetComponent<Selectable>();
    if (!isClick || !Lock || !Settings || !selectable || selectable->IsInteractable()) return;
    ShakeLock();
    HapticManager::Apply(Settings->Haptic);
    OnLockedClick.Raise();
}

Tween UIButtonView::ScaleTo(float factor) const {
    return flumeway::ScaleTo(Owner(), originalScale * factor, Settings->ScaleDuration).Ease(Settings->ScaleEase);
}

void UIButtonView::StopAnimation() {
    if (const Ref<IUIAnimation> animation = GetComponent<IUIAnimation>()) animation->Stop();
    _scaleMotion.Cancel();
}

void UIButtonView::SpringBack() {
    StopAnimation();
    const auto playAgain = [self = Ref(this)] {
        if (const Ref<IUIAnimation> animation = self->GetComponent<IUIAnimation>()) animation->Play();
    };
    _scaleMotion = Sequence()
                       .Append(ScaleTo(Settings->ReleaseScale))
                       .Append(ScaleTo(1))
                       .OnComplete(playAgain)
                       .Link(Owner())
                       .Start();
}

void UIButtonView::ShakeLock() {
    constexpr Vector3 LOCK_PUNCH_OFFSET{10, 0, 0};
    constexpr float LOCK_PUNCH_DURATION = 0.5f, LOCK_PUNCH_VIBRATO = 10;
    _lockHandle.Cancel();
    const auto place = [lock = Lock, rest = lockedStateOriginalPosition](Vector3 offset) {
        lock->Owner().SetLocalPosition(rest + offset);
    };
    place({});
    _lockHandle = Tween::Punch(LOCK_PUNCH_OFFSET, LOCK_PUNCH_DURATION, LOCK_PUNCH_VIBRATO, place)
                      .Ease(Ease::InOutSine)
                      .Link(Lock->Owner())
                      .Start();
}

}  // namespace flumeway
