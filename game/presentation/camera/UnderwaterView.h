// The colours around the camera while it is below a water's surface; the place's own come back above it.
#pragma once

#include "engine/picture/Environment.h"
#include "game/presentation/camera/ThinsNearby.h"

namespace flumeway {

class UnderwaterView : public engine::Component {
    COMPONENT_TYPE(UnderwaterView, engine::Component)

public:
    engine::Ref<engine::SceneObject> surface;  // stands at the water's height
    engine::Ref<ThinsNearby> swimmers;         // what floats about; from below one sees past it. May be none
    engine::Ref<engine::SceneObject> scenery;  // active only below the surface. May be none
    engine::Color deep = engine::Color::Hex(0x0B78C8), middle = engine::Color::Hex(0x1FB0EE),
                  light = engine::Color::Hex(0x9CECFF);
    float sight = 90;  // metres

protected:
    void OnLateFrame() override;
    void OnDisable() override { Leave(); }

private:
    void Leave();
    engine::EnvironmentSettings above;
    engine::Color water;  // as it colours the view now
    bool isBelow = false;
};

}  // namespace flumeway
