// Whom the gameplay camera follows.
#pragma once

#include "engine/scene/SceneObject.h"

namespace flumeway {

class CharController;

struct WatchedRider {
    engine::Ref<CharController> characterController;
    engine::Ref<engine::SceneObject> playerSplineFollowerGo;  // his point on the slide

    bool IsComplete() const { return characterController && playerSplineFollowerGo; }
    bool HasBody() const;
    engine::SceneObject& Body() const;                // as the race world moves it
    engine::Ref<engine::SceneObject> Visual() const;  // what is seen of him
    engine::Ref<engine::SceneObject> Figure() const;  // the same, also while it settles elsewhere
    float DiveIntensity() const;                      // 0 to 1
};

}  // namespace flumeway
