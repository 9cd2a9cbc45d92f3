// The menu's picture: the player, turned to whoever looks, before the course. The start button turns the player
// round, and the camera moves to where it begins the race.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"

namespace flumeway {

class MenuView : public engine::Component {
    COMPONENT_TYPE(MenuView, engine::Component)

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    void Show(int session);
    void SetUpLens(int) { isLensSet = false; }  // after the screen did
    void Leave();
    void TurnToCourse();

    engine::Pose before;  // of the camera when the menu was left
    bool isShown = false, isLensSet = false, isLeaving = false;
    engine::TweenHandle turn;
};

}  // namespace flumeway
