// How a finger steers. Lengths are inches of the screen.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/picture/Texture.h"

namespace flumeway {

class PlayerInputSettings : public engine::DataAsset {
    OBJECT_TYPE(PlayerInputSettings, engine::DataAsset)

public:
    float minRadius = 0.1f;     // a drag begins to count
    float maxRadius = 0.3f;     // and counts fully
    float followRadius = 0.4f;  // the origin stays at most this far behind the finger
    engine::Ref<engine::Texture> circleTexture;
    bool visualise = false;
    float characterTiltAnimationSpeed = 5;  // per second: how fast a flying rider tilts
};

}  // namespace flumeway
