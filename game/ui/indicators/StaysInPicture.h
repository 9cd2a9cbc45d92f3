// Moves a sign in the world aside where it would leave the picture, slide under what stands at the picture's edge, or
// hide the player's rider.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class StaysInPicture : public engine::Component {
    COMPONENT_TYPE(StaysInPicture, engine::Component)

public:
    engine::Vector2 lowest{0, 0}, highest{1, 1};  // where its place may be seen, in shares of the picture
    float nearest = 0;                            // metres from the camera: it is never larger than there
    float overRider = 0;  // metres from his place to where the sign may begin; 0: it may be anywhere

protected:
    void OnCreate() override { home = Owner().LocalPosition(); }
    void OnLateFrame() override;

private:
    engine::Vector3 home;
};

}  // namespace flumeway
