// The main menu's way into the event: its reward, its remaining time, and how many missions wait to be claimed.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"

namespace flumeway {

class SpecialMissionsWidget : public engine::Component {
    COMPONENT_TYPE(SpecialMissionsWidget, engine::Component)

public:
    void Refresh();  // shows or hides it
    void OpenSpecialMissionsScreen();

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void RefreshRewardPreview();
    void RefreshBadge();

    engine::Ref<engine::Button> _openButton;
    engine::Ref<engine::Label> _timerText, _overText;  // the second once there is only left to claim
    engine::Ref<engine::SceneObject> _notificationDot;
    engine::Ref<engine::Label> _completedMissions;
    engine::Ref<engine::Image> _rewardPreview;
    engine::Ref<engine::SceneObject> _epicCardPackIcon1, _epicCardPackIcon2, _epicCardPackIcon3;
    bool _rewardPreviewResolved = false;
    engine::DateTime lastLook;  // to the second
};

}  // namespace flumeway
