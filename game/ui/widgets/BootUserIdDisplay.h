// On the boot's cover, for who is stuck there: a small button shows the id to quote to the support, and a tap on the id
// copies it. Without an id nothing is seen.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"

namespace flumeway {

class BootUserIdDisplay : public engine::Component {
    COMPONENT_TYPE(BootUserIdDisplay, engine::Component)

public:
    engine::Ref<engine::CanvasGroup> _rootCanvasGroup;  // may be missing
    engine::Ref<engine::Button> _infoButton;
    engine::Ref<engine::CanvasGroup> _userIdPanel;  // may be missing
    engine::Ref<engine::Label> _userIdText;
    engine::Ref<engine::Button> _userIdButton;

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    static std::string UserId();  // empty: none
    void TogglePanel() { SetPanelVisible(!_isPanelVisible); }
    void SetPanelVisible(bool visible);
    void CopyUserId();

    bool _isPanelVisible = false;
};

}  // namespace flumeway
