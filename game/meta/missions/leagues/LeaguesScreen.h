// The buttons over the leagues' tower; LeaguesSceneView is the tower itself. LeaguesManager opens it.
#pragma once

#include "engine/interface/Selectable.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class LeaguesScreen : public UIScreen {
    COMPONENT_TYPE(LeaguesScreen, UIScreen)

public:
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void Close(bool useTransition, TransitionParams transitionParams = nullptr) override;

    void SetCloseCallback(std::function<void()> callback) { OnCloseCallback = std::move(callback); }
    std::function<void()> TakeCloseCallback() { return std::exchange(OnCloseCallback, nullptr); }  // it will open again
    void ToggleBackButtonInteractibility(bool state);

    void Callback_OnBackButtonClicked();
    void Callback_OnUpButtonClicked();
    void Callback_OnDownButtonClicked() { Callback_OnUpButtonClicked(); }

protected:
    void OnFrame() override;

private:
    engine::Ref<engine::Button> _backButton, _upButton, _downButton;
    engine::Ref<engine::Button> _backgroundButton;  // a second way back, with the faster animations
    std::function<void()> OnCloseCallback;
};

}  // namespace flumeway
