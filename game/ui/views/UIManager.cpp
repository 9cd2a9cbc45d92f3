#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(UIManager, _overlayLayer)

namespace {

Static<bool> isInitialized;

}  // namespace

bool UIManager::IsInitialized() { return *isInitialized; }
void UIManager::OnStart() { isInitialized = true; }

void UIManager::CloseTop(bool useTransition, TransitionParams transitionParams) {
    const Ref<UIScreen> top = screenStack.back();
    screenStack.pop_back();
    if (!top) return;  // destroyed meanwhile
    top->Close(useTransition, std::move(transitionParams));
    OnScreenClosed.Raise(top);
}
void UIManager::TakeOut(const Ref<UIScreen>& screen) { std::erase(screenStack, screen); }

Ref<UIScreen> UIManager::OpenScreen(Ref<UIScreen> screen, TransitionParams transitionParams) {
    if (!screen) return nullptr;
    if (CurrentScreen() == screen) return screen;
    if (!screenStack.empty()) CloseTop(true, transitionParams);
    if (std::ranges::count(screenStack, screen)) {
        while (!screenStack.empty() && CurrentScreen() != screen) CloseTop(false);
    } else {
        screenStack.push_back(screen);
    }
    screen->PreOpen();
    screen->Open(true, std::move(transitionParams));
    OnScreenOpened.Raise(screen);
    return screen;
}

void UIManager::OpenInFrontAndDismiss(Ref<UIScreen> screen, Ref<UIScreen> dismissWhenShown,
                                      std::function<void()> onDismissed) {
    const bool hasOther = dismissWhenShown && dismissWhenShown != screen;
    if (!screen || CurrentScreen() == screen) {
        if (!hasOther) return;
        CloseScreenInstant(dismissWhenShown);
        if (onDismissed) onDismissed();
        return;
    }
    const auto token = std::make_shared<EventToken>();
    *token = screen->Opened.Add([=, this, self = Ref(this)] {
        if (screen) screen->Opened.Remove(*token);
        if (self && hasOther) CloseScreenInstant(dismissWhenShown);
        if (onDismissed) onDismissed();
    });
    TakeOut(screen);
    screen->Owner().SetAsLastSibling();
    screenStack.push_back(screen);
    try {
        screen->PreOpen();
        screen->Open(true);
    } catch (...) {
        if (screen) screen->Opened.Remove(*token);
        throw;
    }
    OnScreenOpened.Raise(screen);
}

void UIManager::ShowBehindCurrent(Ref<UIScreen> screen) {
    const Ref<UIScreen> current = CurrentScreen();
    if (!screen || !current || screen == current) return;
    TakeOut(screen);
    screenStack.insert(screenStack.end() - 1, screen);
    screen->PreOpen();
    screen->Open(false);
    current->Owner().SetAsLastSibling();
    OnScreenOpened.Raise(screen);
}

void UIManager::CloseCurrent(bool useTransition) {
    if (!screenStack.empty()) CloseTop(useTransition);
}
void UIManager::CloseScreenInstant(Ref<UIScreen> screen) {
    if (!screen || CurrentScreen() == screen) return;
    TakeOut(screen);
    screen->Close(false);
    OnScreenClosed.Raise(screen);
}
void UIManager::Back() {
    if (screenStack.size() < 2) return;
    CloseTop(true);
    const Ref<UIScreen> next = CurrentScreen();
    if (!next) return;
    next->PreOpen();
    next->Open(true);
    OnScreenOpened.Raise(next);
}

Ref<UIPopup> UIManager::OpenPopup(Ref<UIPopup> popup, TransitionParams transitionParams) {
    if (!popup) return nullptr;
    if (currentPopup) ClosePopup(currentPopup);
    currentPopup = popup;
    popup->PreOpen();
    popup->Open(true, std::move(transitionParams));
    OnPopupOpened.Raise(popup);
    return popup;
}
void UIManager::ClosePopup(Ref<UIPopup> popup) {
    if (!popup || popup != currentPopup) return;
    popup->Close(true);
    currentPopup = nullptr;
    OnPopupClosed.Raise(popup);
}
void UIManager::ClearCurrentPopup(Ref<UIPopup> popup) {
    if (popup == currentPopup) currentPopup = nullptr;
}

void UIManager::Clean() {
    ClosePopup(currentPopup);
    while (!screenStack.empty()) CloseTop(false);
}

}  // namespace flumeway
