// The tab of every day's missions: the track of medals over the three slots.
#pragma once

#include "game/meta/missions/views/MissionsView.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class MissionsScreen : public UIScreen {
    COMPONENT_TYPE(MissionsScreen, UIScreen)

public:
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void RefreshLocales();

protected:
    void OnCreate() override;
    void OnOpened() override;

private:
    void UpdateViews();
    void MissionUpdateByIndex(int index);

    std::vector<engine::Ref<MissionsView>> _missionsViews;  // by slot
};

}  // namespace flumeway
