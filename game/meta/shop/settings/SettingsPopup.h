// Sound, music, vibration and notifications; privacy, the players' chat, and the version. Each opening reads what is
// stored.
#pragma once

#include "game/meta/shop/settings/SettingsToggle.h"
#include "game/ui/views/UIView.h"

namespace engine {
class Label;
}

namespace flumeway {

class SettingsPopup : public UIPopup {
    COMPONENT_TYPE(SettingsPopup, UIPopup)

public:
    using UIPopup::Close;
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnGDPRButtonClick();
    void OnDiscordButtonClick();

    engine::Ref<engine::Button> gdprButton, discordButton;
    engine::Ref<SettingsToggle> soundToggle, musicToggle, vibrationToggle, notificationToggle;  // may be none
    engine::Ref<engine::Label> _versionText;
};

}  // namespace flumeway
