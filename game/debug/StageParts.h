// What stages for pictures alone are built with.
#pragma once

#include "engine/scene/SceneObject.h"

#include <string>

namespace engine {
class Camera;
}  // namespace engine

namespace flumeway {

// A rider on a ring, in the pose in which a clip begins.
engine::SceneObject& PutRider(engine::SceneObject& parent, const std::string& name, const std::string& ring,
                              const std::string& pose);

engine::Camera& PutCamera(engine::SceneObject& parent, float fieldOfView);

// Switches off all that the game opens meanwhile.
void HideAllBut(const engine::SceneObject& stage);

}  // namespace flumeway
