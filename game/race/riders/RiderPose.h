// Where a rider is around the slide, and how it looks there. Its roll is what it steers; the pose follows from the roll
// and from the point of the spline where its path follower stands. The race world may pose it, by the same rules.
#pragma once

#include "game/race/bridge/RacePhysics.h"
#include "game/race/riders/RiderDuty.h"

namespace flumeway {

struct SlideRider;
struct SlideRiderPose;

class RiderPose : public RiderDuty {
public:
    using RiderDuty::RiderDuty;

    static constexpr std::string_view TubeTag = "tube";  // of what riders slide on
    static constexpr float RimRotation = 90;             // who rolls further falls off, but in a closed tube
    static float ScaledWithSlideWidth(float degrees);    // an angle on a slide of usual width

    // The roll, in degrees.
    float currRot() const { return steeredRoll; }
    float AbsRotation() const { return absoluteRoll; }
    float GetCurrentRotation() const { return steeredRoll > 180 ? steeredRoll - 360 : steeredRoll; }
    bool IsOnWater() const;
    void SetCurrentRotation(float rot);
    void ControlInTube(float rot) { SetCurrentRotation(rot); }
    void PushRotation(float rot) { steeredRoll = rot; }  // to where a collision puts it; the water's speed stays
    void SnapControlRoll(float rot);                     // at once, without smoothing
    void ResolveBraidSplitLane();

    // For the race world.
    void ReadDotsRiderInputs(SlideRider& inputs, bool readTransforms);
    void ApplyDotsRiderPose(const SlideRiderPose& pose);
    void NoteDotsRiderPose(const SlideRiderPose& pose);  // that the rider has taken already

    // The rider's own way to a pose.
    void CharControlUpdatePos();
    void SnapCharControlAlignmentToSpline();
    void TurnBodyAlongControl();  // it may have been posed on the way there
    void RaycastCharVisualPos();

    // What is below.
    bool IsSlideBelow();                        // however far; as seen from the spline, where the roll points
    const RaceHit& Hit() const { return hit; }  // of the last ray to the slide below
    bool HasSlideBelow() const { return tubeAtBottomExists; }  // near, at the last pose
    engine::Vector3 FromControl() const { return charVisualControlR; }

    void CharVelocityCalculate();
    engine::Vector3 velocity;

private:
    void ApplyBraidLaneKeeping();
    bool RaycastDown(float range);
    bool RaycastSphere(float range);
    bool RaycastBelow();
    void UpdateCharVisualPosRaycasted();
    bool TryApplyFarBotVisualPose();
    void KeepFromControl();

    float steeredRoll = 0, absoluteRoll = 0;
    RaceHit hit;
    bool tubeAtBottomExists = false;
    engine::Vector3 charVisualControlR;  // from the control transform to the visible rider
    engine::Vector3 lastPos;             // of the last estimate of its velocity
    double lastTime = 0;
};

}  // namespace flumeway
