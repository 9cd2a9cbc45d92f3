// While the player flies, a mark on the slide or the water shows where the flight leads: a ray along the rider's
// velocity, bent down by far more than a moment's gravity.
#pragma once

#include "engine/data/Fields.h"
#include "game/foundation/SingletonMB.h"

namespace engine {
class Projector;
}

namespace flumeway {

class CharController;
enum class CharacterStatus;

class LandingPositionIndicatorManager : public SingletonMB<LandingPositionIndicatorManager> {
    COMPONENT_TYPE(LandingPositionIndicatorManager, SingletonMB<LandingPositionIndicatorManager>)

public:
    engine::LayerMask layerMaskToDetect;  // what may be landed on
    engine::Ref<engine::SceneObject> landingPositionIndicatorTransform;
    engine::Ref<engine::Projector> landingPositionIndicatorProjector;
    float gravity = -9.8f;
    float gravitationalAccelerationFactor = 50;  // steps of gravity that the prediction adds at once
    float landingTrajectoryRayMaxDistance = 250;

    void ForceDisable();

protected:
    void OnStart() override;
    void OnPhysicsStep() override;
    void OnFrame() override;

private:
    void OnCharacterStatusChange(engine::Ref<CharController> racer, CharacterStatus previous, CharacterStatus now);
    engine::Vector3 landingPositionVelocity;
    bool playerOutOfTube = false;
    double leftSlideAt = 0, missedAt = 0;  // missed: the ray met no slide
};

}  // namespace flumeway
