// Thins out a figure that comes between the camera and what it watches: a rival who passes never fills the picture.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Renderer;
}

namespace flumeway {

class ThinsNearby : public engine::Component {
    COMPONENT_TYPE(ThinsNearby, engine::Component)

public:
    // Metres from the camera. The shader knows how much of a figure is left at which distance; its foam and
    // its shadow on the water go at once.
    float nearby = 9, withoutFoam = 7.5f;
    std::string shader = "nearby";

    static bool Thin(engine::Renderer& renderer, std::string_view shader, bool thin);  // false: no part of a toy

protected:
    void OnEnable() override { OnLateFrame(); }  // in the same picture
    void OnLateFrame() override;
    void OnDisable() override { Show(false, true); }
    virtual engine::Vector3 Place() const { return Owner().Position(); }  // of what is seen

private:
    void Show(bool thin, bool foam);
    bool isThin = false, hasFoam = true;
};

}  // namespace flumeway
