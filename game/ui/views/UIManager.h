// Opens and closes everything that covers the screen: a stack of screens, whose top is the current one, and one
// current popup over them. By type it asks the screen and popup managers, who know where views come from.
//
//     UIManager::Instance()->OpenScreenAsync<ProgressionMapScreen>();    // loads it at the first time
//     UIManager::Instance()->OpenPopup<SettingsPopup>();                 // loaded already
//
// Its events follow the call that opens or closes; views tell by their own events when their transition has ended.
// Routines that must outlive a hidden view run on this component.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/ui/views/PopupManager.h"
#include "game/ui/views/ScreenManager.h"

namespace flumeway {

class UIManager : public SingletonMB<UIManager> {
    COMPONENT_TYPE(UIManager, SingletonMB<UIManager>)

public:
    engine::Ref<engine::SceneObject> _overlayLayer;  // above every screen and popup
    engine::Event<engine::Ref<UIScreen>> OnScreenOpened, OnScreenClosed;
    engine::Event<engine::Ref<UIPopup>> OnPopupOpened, OnPopupClosed;

    static bool IsInitialized();  // from its first frame on
    engine::Ref<UIScreen> CurrentScreen() const { return screenStack.empty() ? nullptr : screenStack.back(); }
    engine::Ref<UIPopup> CurrentPopup() const { return currentPopup; }
    engine::Ref<engine::SceneObject> OverlayLayer() const { return _overlayLayer; }

    // In place of the current screen; back to it, where it stands deeper in the stack.
    engine::Ref<UIScreen> OpenScreen(engine::Ref<UIScreen> screen, TransitionParams transitionParams = nullptr);
    // Over the current screen, which stays. Once it has opened, `dismissWhenShown` closes behind it.
    void OpenInFrontAndDismiss(engine::Ref<UIScreen> screen, engine::Ref<UIScreen> dismissWhenShown = nullptr,
                               std::function<void()> onDismissed = nullptr);
    void ShowBehindCurrent(engine::Ref<UIScreen> screen);   // directly below it
    void CloseCurrent(bool useTransition);                  // the one below is not opened again
    void CloseScreenInstant(engine::Ref<UIScreen> screen);  // any but the current one
    void Back();                                            // to the one below

    engine::Ref<UIPopup> OpenPopup(engine::Ref<UIPopup> popup,
                                   TransitionParams transitionParams = nullptr);  // closes the one before
    void ClosePopup(engine::Ref<UIPopup> popup);                                  // only the current one
    void ClearCurrentPopup(engine::Ref<UIPopup> popup);                           // for those that close themselves

    void Clean();  // closes everything; the screens at once

    template <class T>
    engine::Ref<T> GetScreen() const {
        const engine::Ref<ScreenManager> screens = ScreenManager::Registered();
        return screens ? screens->GetScreen<T>() : nullptr;
    }
    template <class T>
    engine::Ref<T> OpenScreen(TransitionParams transitionParams = nullptr) {
        const engine::Ref<T> screen = GetScreen<T>();
        if (!screen)
            return engine::Log::Warning("[UIManager] OpenScreen<T> before preload; use OpenScreenAsync"), nullptr;
        return ViewAs<T>(OpenScreen(engine::Ref<UIScreen>(screen), std::move(transitionParams)));
    }
    template <class T>
    engine::Task<engine::Ref<T>> OpenScreenAsync(
        TransitionParams transitionParams = nullptr) {  // none where it cannot be had
        const engine::Ref<ScreenManager> screens = ScreenManager::Registered();
        if (!screens) co_return nullptr;
        const engine::Task<engine::Ref<T>> shown = screens->ShowScreenAsync<T>(nullptr, std::move(transitionParams));
        co_return co_await shown;
    }

    template <class T>
    engine::Ref<T> GetPopup() const {
        const engine::Ref<PopupManager> popups = PopupManager::Registered();
        return popups ? popups->GetPopup<T>() : nullptr;
    }
    template <class T>
    engine::Ref<T> OpenPopup(TransitionParams transitionParams = nullptr) {
        const engine::Ref<T> popup = GetPopup<T>();
        if (!popup) return engine::Log::Warning("[UIManager] OpenPopup<T> before preload; use OpenPopupAsync"), nullptr;
        return ViewAs<T>(OpenPopup(engine::Ref<UIPopup>(popup), std::move(transitionParams)));
    }
    template <class T>
    engine::Task<engine::Ref<T>> OpenPopupAsync(TransitionParams transitionParams = nullptr) {
        const engine::Ref<PopupManager> popups = PopupManager::Registered();
        if (!popups) co_return nullptr;
        const engine::Task<engine::Ref<T>> shown = popups->ShowPopupAsync<T>(nullptr, std::move(transitionParams));
        co_return co_await shown;
    }

protected:
    void OnStart() override;

private:
    void CloseTop(bool useTransition, TransitionParams transitionParams = nullptr);
    void TakeOut(const engine::Ref<UIScreen>& screen);  // of the stack, wherever it stands
    std::vector<engine::Ref<UIScreen>> screenStack;     // the current one last
    engine::Ref<UIPopup> currentPopup;
};

}  // namespace flumeway
