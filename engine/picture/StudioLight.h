// Beside a camera: what it films stands in clear daylight, whatever the weather and the hour of the place in force.
#pragma once

#include "engine/picture/Environment.h"

namespace engine {

class Camera;

class StudioLight : public Component {
    COMPONENT_TYPE(StudioLight, Component)

public:
    EnvironmentSettings settings{.fog = false};

    static const EnvironmentSettings& SeenBy(const Camera& camera);  // its own, or else the one in force
};

}  // namespace engine
