// Thins out a figure that comes between the camera and what it watches: a rival who passes never fills the picture.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class ThinsNearby : public engine::Component {
    COMPONENT_TYPE(ThinsNearby, engine::Component)

public:
    float nearby = 9;  // metres from the camera; the shader "nearby" knows how much is left at which distance

protected:
    void OnLateFrame() override;
    void OnDisable() override { Show(false); }

private:
    void Show(bool thin);
    bool isThin = false;
};

}  // namespace flumeway
