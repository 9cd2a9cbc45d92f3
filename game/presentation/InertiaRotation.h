// The rider's looks lag behind its turns.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class CharController;
class PathFollower;

class InertiaRotation : public engine::Component {
    COMPONENT_TYPE(InertiaRotation, engine::Component)

public:
    void Init(engine::Ref<CharController> rider, engine::Ref<engine::SceneObject> target, engine::Ref<PathFollower> follower);
};

}  // namespace flumeway
