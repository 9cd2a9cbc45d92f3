// The body side of a racer: flight, and what its body touches.
#pragma once

#include "engine/scene/Component.h"
#include "game/race/riders/CharacterBody.h"

#include <memory>

namespace flumeway {

class CharController;
class TubeSceneController;

class CharRigidController : public engine::Component {
    COMPONENT_TYPE(CharRigidController, engine::Component)

public:
    engine::Ref<CharController> charController;

    CharacterBody& Body();

    // Called by the race world in the second half of a physics step.
    virtual void OnDotsWallHit(engine::Vector3 normal);
    virtual void OnDotsTubeContact(engine::Ref<TubeSceneController> tube, bool entered);
    virtual void HandleTriggerEnter(engine::Ref<engine::Collider> other);
    virtual void HandleTriggerExit(engine::Ref<engine::Collider> other);

private:
    std::unique_ptr<CharacterBody> body;  // made on first use
};

}  // namespace flumeway
