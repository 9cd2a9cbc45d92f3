/*
 * Takes a view from hidden to open and back. Open activates the object at alpha 0 and starts the
 * transition, whose completion leads to OnOpened; Close leads in the same way to OnClosed, which
 * deactivates the object. Both share one transition handle, so the later call cancels the motion
 * of the earlier.
 */
#include "game/ui/views/UIView.h"

#include "game/ui/transitions/UITransition.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(UIView, transition)
FIELDS(UIScreen)
FIELDS(UIPopup, Popup)
METHODS(UIPopup, Close)

void UIView::OnCreate() {
    canvas = GetComponent<Canvas>();
    if (canvas) canvas->SetEnabled(true);
    GetCanvasGroup();
}
void UIView::OnStart() {
    // A view opened before its first frame stays active.
    if (!wasOpened) Owner().SetActive(false);
}

Ref<CanvasGroup> UIView::GetCanvasGroup() { return GetComponent<CanvasGroup>(); }
void UIView::SetAlpha(float value) {
    if (const Ref<CanvasGroup> group = GetCanvasGroup()) group->alpha = value;
}

void UIView::Open(bool useTransition, TransitionParams transitionParams) {
    if (!IsAlive()) return;
    wasOpened = true;
    Owner().SetActive(true);
    // Keeps the full view from showing between activation and the start of its transition.
    SetAlpha(0);
    CancelTransition();
    isOpening = true;
    if (!useTransition || !transition) return OnOpened();
    Follow(transition->InTransition(this, std::move(transitionParams), [self = Ref(this)] {
        if (self) self->OnOpened();
    }));
}
void UIView::Close(bool useTransition, TransitionParams transitionParams) {
    if (!IsAlive()) return;
    isOpening = false;
    CancelTransition();
    if (!useTransition || !transition) return OnClosed();
    Follow(transition->OutTransition(this, std::move(transitionParams), [self = Ref(this)] {
        if (self) self->OnClosed();
    }));
}
// One that was over at once may have led to the next already.
void UIView::Follow(TweenHandle motion) {
    // Storing an ended handle could overwrite that of a motion which its completion had started.
    if (motion.IsActive()) transitionHandle = std::move(motion);
}

void UIView::OnOpened() {
    isOpening = false;
    SetAlpha(1);
    Opened.Raise();
}
void UIView::OnClosed() {
    SetAlpha(0);
    Owner().SetActive(false);
    Closed.Raise();
}

void UIPopup::OnOpened() {
    UIView::OnOpened();
    // Taken out before the call, so that it runs once and may itself set the callback for the next
    // opening.
    const auto callback = std::exchange(_showCallback, nullptr);
    if (callback) callback(*this);
}
void UIPopup::Close() { UIManager::Instance()->ClosePopup(this); }
Routine UIPopup::CloseDelayedCoroutine(float delayInSeconds) {
    co_await Seconds(double(delayInSeconds));
    Close();
}

}  // namespace flumeway
