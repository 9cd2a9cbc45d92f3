// Keeps an effect upright on the water, of the pool or the sea, where whoever set it off went in, however they dive and
// turn. Its front, where a crown of water is low, faces the camera: high fingers there would hide the picture.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class StandsOnPool : public engine::Component {
    COMPONENT_TYPE(StandsOnPool, engine::Component)

public:
    float room = 1.5f;  // metres that it needs from its middle to the pool's rim

    engine::Vector3 PlaceOf(engine::Vector3 entry) const;

protected:
    void OnCreate() override;
    void OnEnable() override { place.reset(); }
    void OnDisable() override { Owner().SetLocalPlace(home.position, home.rotation); }  // to begin there anew
    void OnLateFrame() override;

private:
    void Begin() { place.reset(); }
    engine::Quaternion TurnToCamera() const;
    engine::Pose home;  // below whoever goes in
    std::optional<engine::Pose> place;
    engine::Pose stood;  // the same, as it reads back
};

}  // namespace flumeway
