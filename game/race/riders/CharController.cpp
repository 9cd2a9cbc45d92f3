#include "game/race/riders/CharController.h"

#include "engine/core/Log.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/simulation/SlideRider.h"

namespace flumeway {

FIELDS(CharController, pathFollower, charRigidController, charControlGo, charRigidContainer, controlDelay,
       splineDirectionSmoothRate)

void CharController::ControlCharacter(float rot, float, float) {
    if (!CharacterAlive) return;
    if (characterStatus == CharacterStatus::OnTube) currRot = rot;
    else NOT_BUILT_YET();  // steering in the air
}

void CharController::ReadDotsRiderInputs(SlideRider& rider, bool readTransforms) {
    constexpr float NormalReaction = 15;
    rider.TargetRoll = currRot;
    if (readTransforms) {
        rider.ControlRoll = charControlGo->LocalEuler().z;
        rider.ControlYaw = charControlGo->Euler().y;
        rider.VisualRoll = charRigidContainer->Euler().z;
    }
    rider.RollRate = controlDelay;
    rider.YawSmoothRate = charType() == CharType::Player ? splineDirectionSmoothRate : 0;
    rider.NormalReactionRate = NormalReaction;
}

bool CharController::DotsFollowsSpline() const { return CharacterAlive && Owner().IsActiveInTree(); }

bool CharController::DotsAppliesVisualPose(const SlideRiderPose& pose) const {
    return pose.SurfaceHit && characterStatus == CharacterStatus::OnTube;
}

void CharController::DotsFollowSplineAfterPose(const SlideRiderPose&) { NOT_BUILT_YET(); }
void CharController::DotsFollowSplineUpdate() { NOT_BUILT_YET(); }

bool CharController::HasDotsReactions() const {
    NOT_BUILT_YET();
    return false;
}
void CharController::DotsReactionsStep() { NOT_BUILT_YET(); }

}  // namespace flumeway
