// Greets the player who comes up in the pool: a crown of water, a ring, a cheering pose, and rays in the sky until the next
// race is prepared. It stands on the water's surface.
#pragma once

#include "engine/picture/Material.h"
#include "engine/scene/Component.h"

namespace flumeway {

class PoolWelcome : public engine::Component {
    COMPONENT_TYPE(PoolWelcome, engine::Component)

public:
    engine::Ref<engine::SceneObject> splash;    // plays when it is switched on
    engine::Ref<engine::SceneObject> bullseye;  // pays for a dive through it: off while the player is in the water
    engine::Ref<engine::Material> sky;
    float depth = 1.6f;  // metres below the surface, of a rider whose head breaks it

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    enum class Stage { Away, Entered, Diving, Surfaced };
    void Entered();
    void Leave();

    Stage stage = Stage::Away;
};

}  // namespace flumeway
