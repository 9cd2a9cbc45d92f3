// One rubber duck of a volley. It follows the slide towards its rival, weaving, and strikes
// when it is near; meanwhile it closes in on a straight line, and strikes at the latest
// when that is at its end. The manager uses it again once its object is inactive.
#pragma once

#include "game/features/powerups/effects/Powerup.h"

namespace flumeway {

class BotController;
class FxObject;
class PathFollower;

class RocketController : public Powerup {
    COMPONENT_TYPE(RocketController, Powerup)

public:
    engine::Ref<engine::SceneObject> GO;     // what is seen of it
    engine::Ref<PathFollower> pathFollower;  // on an object of its own
    engine::Ref<FxObject> HitVFX;
    float ShowingDelay = 0.5f;           // seconds for each duck before it in the volley
    float durationToReachTarget_V1 = 1;  // seconds for the straight line
    float maxDuration = 3;
    float duckStartSpeed = 0;  // units per second, near the rival
    float duckMaxSpeed = 0;
    float DistanceAcceleration = 0;  // metres over which it finds its weave faster
    float hitDistance = 0;           // metres
    float sideMovmentSpeed = 2;      // half weaves per second
    float xPosFactor = 2;            // metres, at the end of a weave
    float yPosFactor = 1;
    float xRotFactor = 50;  // degrees
    float hopHeight = 0;    // metres; only the look

    void SetTarget(CharController& shooter, engine::Ref<BotController> bot, float delay);
    void DisablePowerUp() override;

protected:
    void OnPhysicsStep() override;
    void OnLateFrame() override;

private:
    static constexpr float FinalApproach = 2;  // metres

    engine::Routine SetUp(engine::Ref<BotController> bot, float delay);
    void CloseIn();
    void FollowerUpdate();
    void RideTheSlide(float distance);
    void FlyStraight(float share);  // of the straight line
    void Strike();
    bool targetIsWorking() const;  // it is still ahead of the player
    float distanceFromTarget() const;
    engine::Vector3 TargetPlace() const;

    engine::Ref<CharController> shooter_CharController;
    engine::Ref<CharController> target_CharController;
    engine::Vector3 startPos_V1;
    float currentTime_V1 = 0;   // seconds on the straight line
    float currnetDuration = 0;  // seconds of steps since the launch
    float currentSpeed = 0;
    float tubePos = 0;  // of the weave, -1 to 1
    int dir = 1;
    bool canMove = false;
    bool isCentered = false;  // it has reached its weave
};

}  // namespace flumeway
