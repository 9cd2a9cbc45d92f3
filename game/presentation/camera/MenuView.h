// How a race opens. Behind the menu the race's camera waits before the player, who looks at it; the start button turns
// him round, and the camera moves to where it begins the race.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"

namespace flumeway {

class MenuView : public engine::Component {
    COMPONENT_TYPE(MenuView, engine::Component)

protected:
    void OnEnable() override;
    void OnLateFrame() override;

private:
    void Show(int session);
    void OnScreenOpened(int) { isLensSet = false; }  // it has set the lens to its own liking
    void Leave();
    void TurnToCourse();

    engine::Pose before;  // of the camera when the menu was left
    bool isShown = false, isLensSet = false, isLeaving = false;
    engine::TweenHandle turn;
};

}  // namespace flumeway
