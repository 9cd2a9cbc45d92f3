// Keeps the gameplay rig's effect camera on top of whichever camera draws to the screen last, as menus and races come
// and go. Only for pipelines ("urp"): the built-in way draws every camera by its depth.
#pragma once

#include "engine/picture/Camera.h"

#include <vector>

namespace flumeway {

struct UrpCameraStackRules {
    static constexpr int NoCamera = -1;
    static int LastScreenBaseCamera(const std::vector<bool>& isScreenBaseCamera);
    static int UrpCameraOrder(float depthA, float depthB) { return int(depthA) - int(depthB); }
};

struct UrpCameraSetup {
    static void Register(engine::Ref<engine::Camera> effectCamera);
    static engine::Ref<engine::Camera> StackOwner();  // none while nothing draws to the screen
};

}  // namespace flumeway
