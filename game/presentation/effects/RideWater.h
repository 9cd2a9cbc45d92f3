// What a ring does to the water: foam, wake and shadow below it, spray at its sides, drops when it is high on the
// wall. It watches how its own object moves, so it serves players, rivals and menus alike; in the air there is none
// of it.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class ParticleSystem;
class SurfaceDecal;
}  // namespace engine

namespace flumeway {

class CharController;
class TubeSceneController;

class RideWater : public engine::Component {
    COMPONENT_TYPE(RideWater, engine::Component)

public:
    // Its colour: strength of wake (which grows with the speed), foam and shadow.
    engine::Ref<engine::SurfaceDecal> decal;
    engine::Ref<engine::ParticleSystem> leftSpray, rightSpray, wallDrops;  // their authored rates are the highest
    float fullSpeed = 30;                                                  // metres a second: all of wake and spray
    float fullSteering = 9;                                                // metres a second sideways
    engine::Vector2 slide{4.74f, 3.4f};  // half width and depth of its cross-section; 0: calm water

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnLateFrame() override;

private:
    bool IsInWater() const;
    void LieOnSlide();
    void BendAlong(engine::Quaternion lying);
    void BendAcross(float upright);
    void LieOnJunction();
    engine::Pose CourseAt(float way) const;
    engine::Ref<CharController> racer;  // none in menus
    engine::Ref<TubeSceneController> tubeNow, tubeBefore;
    engine::Vector3 lastPosition, place;  // place: of the decal, as authored
    bool hasLast = false;
    float speed = 0, steering = 0, wetness = 1;  // smoothed
    float leftRate = 0, rightRate = 0, dropRate = 0;
    engine::Color strength;  // as authored
};

}  // namespace flumeway
