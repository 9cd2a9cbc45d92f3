// What the stages for pictures (Gallery, EffectsStage) are built with.
#pragma once

#include "engine/scene/SceneObject.h"

#include <string>

namespace engine {
class Camera;
}  // namespace engine

namespace flumeway {

// A rider in a pose, on a ring and below a glider where they are named. Every clip is a state of the same name.
engine::SceneObject& PutRider(engine::SceneObject& parent, const std::string& name, const std::string& pose,
                              float share, const std::string& ring = {}, const std::string& glider = {});

engine::Camera& PutCamera(engine::SceneObject& parent, float fieldOfView);

// Switches off all that the game opens meanwhile.
void HideAllBut(const engine::SceneObject& stage);

}  // namespace flumeway
