// The event: its final reward on a stage, its remaining time, its track and its three missions.
#pragma once

#include "game/meta/missions/views/MissionsView.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class SpecialMissionsRewardView;

class SpecialMissionsScreen : public UIScreen {
    COMPONENT_TYPE(SpecialMissionsScreen, UIScreen)

public:
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void Close(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OnBackButtonClicked();
    void OnPreviewPressed() { SetTouchingPreviewZone(true); }
    void OnPreviewReleased() { SetTouchingPreviewZone(false); }
    void RefreshLocales();

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnOpened() override;

private:
    void UpdateViews();
    void MissionUpdateByIndex(int index);
    void RefreshTimerText();
    void ShowRewardPreview();
    void HideCardPreview();
    static void SetTouchingPreviewZone(bool value);

    std::vector<engine::Ref<MissionsView>> _missionsViews;
    engine::Ref<SpecialMissionsRewardView> _rewardView;
    engine::Ref<engine::RawImage> _itemsPreviewImage;
    engine::Ref<engine::SceneObject> _packsPreview;  // in its place, where the reward is packs
    engine::Ref<engine::Label> _timerText;           // hidden with what holds it
    bool _rewardPreviewApplied = false;              // in this opening
    int64_t shownSeconds = -1;
};

}  // namespace flumeway
