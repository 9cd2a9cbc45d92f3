// What the interface shows as one: screens (full pages on the manager's stack), popups (one at a time over them), and
// smaller views that their owners open and close.
//
// A view opens and closes at once or through its transition, whose completion marks it as open or closed. Its canvas
// group's alpha is its visibility. Until it has opened it takes no presses: they were meant for what was there before.
// Classes that override Open, Close, OnOpened, OnClosed or a hook call the base's.
#pragma once

#include "engine/async/Tween.h"
#include "engine/core/Event.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/EventSystem.h"
#include "engine/scene/Component.h"

namespace flumeway {

class UITransition;

// What a caller tells the transition about this one opening or closing; each transition knows its own kind.
struct UITransitionParams {
    virtual ~UITransitionParams() = default;
};
using TransitionParams = std::shared_ptr<const UITransitionParams>;

class UIView : public engine::Component, public engine::PressGuard {
    COMPONENT_TYPE(UIView, engine::Component)

public:
    engine::Ref<UITransition> transition;  // none: it opens and closes at once
    engine::Event<> Opened, Closed;        // when that has ended

    // Kept in this order: the manager prepares a screen or popup, then opens it. SetupData comes once, after a screen
    // was made from its address.
    virtual void PreOpen() {}
    virtual void SetupData() {}
    virtual void Open(bool useTransition, TransitionParams transitionParams = nullptr);
    virtual void Close(bool useTransition, TransitionParams transitionParams = nullptr);

    engine::Ref<engine::CanvasGroup> GetCanvasGroup();
    bool RefusesPresses() const override { return isOpening && transitionHandle.IsActive(); }

protected:
    UIView() = default;
    void OnCreate() override;
    void OnStart() override;  // one that was placed active in a scene starts hidden
    void OnDestroy() override { CancelTransition(); }
    virtual void OnOpened();
    virtual void OnClosed();
    void CancelTransition() { transitionHandle.Cancel(); }

    engine::Ref<engine::Canvas> canvas;
    engine::TweenHandle transitionHandle;

private:
    void SetAlpha(float value);
    void Follow(engine::TweenHandle motion);
    bool wasOpened = false, isOpening = false;
};

class UIScreen : public UIView {
    COMPONENT_TYPE(UIScreen, UIView)

protected:
    UIScreen() = default;
    void OnStart() override {}  // it stays as it was placed, or as its manager left it
};

class UIPopup : public UIView {
    COMPONENT_TYPE(UIPopup, UIView)

public:
    engine::Ref<engine::RectTransform> Popup;  // its panel, which transitions scale

    void SetShowCallback(std::function<void(UIPopup&)> callback) {  // once, when it has opened
        _showCallback = std::move(callback);
    }
    using UIView::Close;
    void Close();  // asks the manager, who closes only the current popup
    engine::Routine CloseDelayedCoroutine(float delayInSeconds);

protected:
    UIPopup() = default;
    void OnCreate() override { GetCanvasGroup(); }
    void OnStart() override {}
    void OnOpened() override;

private:
    std::function<void(UIPopup&)> _showCallback;
};

}  // namespace flumeway
