// How a rider leaves the slide: why it jumps, and how it takes off. All ways
// end in DoJump, which hands the rider to its body with a launch velocity.
#pragma once

#include "game/race/riders/RiderDuty.h"

namespace flumeway {

class RiderJumps : public RiderDuty {
public:
    using RiderDuty::RiderDuty;

    // Why.
    void Jump(bool isSuicide, bool jetstreamJump);
    void JumpAlone(bool jetstreamJump = false);  // nobody else's doing
    void JumpFromControl(Tube exitedTube);
    void JumpFromBump();
    void JumpFromLaneDeadEnd();
    void JumpFromCutTube(Tube nextTube);
    bool ShouldTriggerCutTubeJump(const Tube& targetTube) const;
    static bool IsForcedCutJumpSegment(const Tube& tube);
    void RoofTriggered();
    void JetStreamTriggered();
    void ForceControlJump();
    void Slingshot(engine::Vector3 slingshotVelocity, bool enableMagnet);

    // How.
    struct TakeOff {
        bool isGamePlayJump = false, playerBumpedBot = false, jetstreamJump = false, ignoreSharkMode = false,
             topPoolTriggered = false, isCutTube = false;
    };
    void DoJump(TakeOff how);
    void StopAnimations() { jumpAnimationsC.Stop(); }

    void ForgetLastJump() { wasGameplayJump = false; }
    void ForgetCutTube() { LastJumpedCutTube = nullptr; }  // it may be jumped from again
    void Suppress(float untilRaceTime) { _suppressAutoJumpUntil = untilRaceTime; }
    bool IsSuppressed() const;  // losing the slide is no jump yet
    bool WasGameplayJump() const { return wasGameplayJump; }

private:
    void LaunchAheadOfPlayer(const TakeOff& how);
    void Launch(const TakeOff& how, float speed);
    engine::Routine JumpAnimations(TakeOff how);
    engine::Routine JumpFollowPlayerAnimations();
    engine::Routine StraightenUp(float seconds, bool isSmooth);

    engine::RoutineHandle jumpAnimationsC;
    bool wasGameplayJump = false;
    Tube LastJumpedCutTube;
    float _suppressAutoJumpUntil = 0;  // race time
};

}  // namespace flumeway
