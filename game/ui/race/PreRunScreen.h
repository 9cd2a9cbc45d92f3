// "3", "2", "1", "GO!": the screen between the start button and the race. Each opening counts anew, and the end of
// the count starts the race, whatever became of the screen, unless that race was left.
#pragma once

#include "engine/async/Tween.h"
#include "game/ui/views/UIView.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace flumeway {

class NotifInfo;
class QualificationPopUp;

class PreRunScreen : public UIScreen {
    COMPONENT_TYPE(PreRunScreen, UIScreen)

public:
    using Part = engine::Ref<engine::SceneObject>;

    Part countDownBg;
    engine::Ref<engine::Label> countDownText;
    float countDownTotalTime = 3;  // seconds; three where there is a start boost
    Part cupHUD;
    engine::Ref<QualificationPopUp> qualificationPopUp;
    engine::Ref<engine::Button> tapToStartButton;  // always hidden
    std::vector<Part> firstStartHideObject;

    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;

protected:
    void OnDisable() override { StopAmbientLoop(); }

private:
    void SetStepTime();
    static void Announce(const NotifInfo& message);
    void OnStartBoostSucceed() { wasStartBoosted = true; }
    void ShowCupState();
    engine::Routine CountDown();
    void ShowCount(const char* text, bool isLast);
    void StartAmbientLoop();
    void StopAmbientLoop();

    bool wasStartBoosted = false;
    float countDownStepTime = 0;  // scaled seconds
    int _countdownAmbientLoopSlotId = -1;
    engine::TweenHandle _countDownScaleHandle;
    engine::RoutineHandle countDown;
};

}  // namespace flumeway
