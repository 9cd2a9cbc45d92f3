// How far its object is from the gameplay camera, measured once a frame during races.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class DistanceFromCamera : public engine::Component {
    COMPONENT_TYPE(DistanceFromCamera, engine::Component)

public:
    float GetDistanceFromCamera() const { return distance; }
    void ResetDistance() { distance = 0; }

protected:
    void OnFrame() override;

private:
    float distance = 0;
};

}  // namespace flumeway
