// The rig that carries the gameplay camera.
#pragma once

#include "engine/picture/Camera.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CameraController : public SingletonMB<CameraController> {
    COMPONENT_TYPE(CameraController, SingletonMB<CameraController>)

public:
    engine::Ref<engine::Camera> camera;

    engine::Ref<engine::Camera> MainCamera() const { return camera; }
};

}  // namespace flumeway
