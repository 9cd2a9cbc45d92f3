// Kinds of data assets that designers may keep; the game reads none of them.
#pragma once

#include "engine/picture/Sprite.h"

namespace flumeway {

class CameraSetting : public engine::DataAsset {
    OBJECT_TYPE(CameraSetting, engine::DataAsset)

public:
    float CameraXSmoothness = 0;
    float MaxSldeDistance = 0;
    float LookAtSmoothness = 20;
    float CameraSpeedSmoothness = 10;
    float CameraCenteringDuration = 1;
    float LookDistance = 10;
    engine::Vector3 CameraOnTubeOffset{0, 5.5f, -10};
    engine::Vector3 FlyingCameraOffset;
};

class FlagPool : public engine::DataAsset {
    OBJECT_TYPE(FlagPool, engine::DataAsset)

public:
    std::vector<engine::Ref<engine::Sprite>> flags;
};

}  // namespace flumeway
