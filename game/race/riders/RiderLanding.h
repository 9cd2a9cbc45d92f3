// Which contacts bring a rider in the air back onto the slide, where it comes down, and how it goes on from there.
#pragma once

#include "game/race/riders/RiderDuty.h"

namespace flumeway {

class RiderLanding : public RiderDuty {
public:
    using RiderDuty::RiderDuty;

    void CharacterEnteredTube(Tube tube);
    void CharacterExitedTube(Tube tube);
    void CheckMissedLanding(engine::Vector3 position);  // each step: between two steps a slide may have been passed
    void OnReachedSplineEnd();
    void BounceOffTubeOuterSide(bool hasContact, engine::Vector3 contactNormal);

    void CharacterLanded();
    void NearestPositionFound();
    void NearestPositionNotFound();

    // Put down by others.
    void ForceLand();
    void ForceEnterTubeBelow();
    void SetLandAheadPosition(float raceDistance);

    void CheckFallDeathSafetyNet();  // each step of the player's
    void BrakeOnLanding(bool value) { _reapplyCollisionBrakeOnLand = value; }

private:
    bool LandsOnTouchedTubes() const;
    float FindBestLandingRotation();
    float MeasureDistanceAtRotation(float rotation);
    void ResumeTubeFollowAfterLanding();
    engine::Routine LandAheadMovement(engine::Vector3 end);

    engine::RoutineHandle landAheadMovementC;
    bool _reapplyCollisionBrakeOnLand = false;  // it has hit something in the air
};

}  // namespace flumeway
