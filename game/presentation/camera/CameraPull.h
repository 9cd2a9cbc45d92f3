// Draws the camera in while a slide stands between it and whom it watches: quick to come, slow to go again.
#pragma once

#include "engine/core/Maths.h"
#include "engine/data/Fields.h"

namespace flumeway {

struct CameraSettings;

class CameraPull {
public:
    explicit CameraPull(const CameraSettings& settings) : settings(settings) {}

    void Release() { pull = 0; }
    // Brings the place nearer to the origin, where slides on these layers ask for it. False: it may stay.
    bool Draw(engine::Vector3 origin, engine::Vector3& place, engine::LayerMask layers, float seconds);

private:
    const CameraSettings& settings;
    float pull = 0;  // metres
};

}  // namespace flumeway
