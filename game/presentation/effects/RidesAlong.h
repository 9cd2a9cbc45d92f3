// Takes a short effect along with whoever looks, so that it stays in view at full speed and only slowly falls behind.
// It also brings it nearer, on the line of sight: then the rider who set it off doesn't hide it.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class RidesAlong : public engine::Component {
    COMPONENT_TYPE(RidesAlong, engine::Component)

public:
    float share = 0.85f;  // of the camera's way
    float nearer = 0;     // metres
    float onLens = 0;     // metres before the camera, turned as it is; then nothing of the above counts

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnLateFrame() override;

private:
    void Begin();
    void End();
    engine::Vector3 eye, home;  // the effect's own place, for one that stays where it was laid
    bool hasEye = false;
};

}  // namespace flumeway
