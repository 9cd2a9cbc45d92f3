// What makes one racer ride; the player's and the bots' riders derive from it. While a race world runs, that
// world moves the rider along its slide: it reads the steering from here and hands poses and contacts back.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class CharRigidController;
class PathFollower;
struct SlideRider;
struct SlideRiderPose;

enum class CharacterStatus { OnTube = 0, TrampolineJump = 1, BumpedJump = 2, ControlJumped = 3, CutTubeJumped = 4, InSlingshot = 5 };
ENUM_NAMES(CharacterStatus, OnTube, TrampolineJump, BumpedJump, ControlJumped, CutTubeJumped, InSlingshot)

enum class CharInteractionStatus { Normal = 0, BumpedToLeft = 1, BumpedToRight = 2, BumpedForward = 3, BumpedBackward = 4, Boosting = 5 };
ENUM_NAMES(CharInteractionStatus, Normal, BumpedToLeft, BumpedToRight, BumpedForward, BumpedBackward, Boosting)

class CharController : public engine::Component {
    COMPONENT_TYPE(CharController, engine::Component)

public:
    enum class CharType { Player = 0, Bot = 1 };

    engine::Ref<PathFollower> pathFollower;
    engine::Ref<CharRigidController> charRigidController;
    engine::Ref<engine::SceneObject> charControlGo;       // on the spline, rolled by the steering
    engine::Ref<engine::SceneObject> charRigidContainer;  // the visible pose on the slide; in the air it carries the body
    engine::Ref<engine::Collider> tubeOuterCollisionCollider;  // on only in the air
    float controlDelay = 0;                // per second: how fast the roll follows the steering
    float splineDirectionSmoothRate = 18;  // per second: smooths the player's heading
    bool CharacterAlive = true;
    float currRot = 0;  // degrees around the slide, positive to the right

    virtual CharType charType() const = 0;
    CharacterStatus GetCharacterStatus() const { return characterStatus; }
    CharInteractionStatus CharacterInteractionStatus() const { return charInteractionStatus; }
    float GetCurrentRotation() const { return currRot > 180 ? currRot - 360 : currRot; }
    void ControlCharacter(float rot, float totalDeltaTouch, float tilt);

    // For the race world, in the order of its step.
    void ReadDotsRiderInputs(SlideRider& rider, bool readTransforms);
    bool DotsFollowsSpline() const;
    bool DotsAppliesVisualPose(const SlideRiderPose& pose) const;
    virtual void DotsFollowSplineAfterPose(const SlideRiderPose& pose);
    void DotsFollowSplineUpdate();  // for a bot without a pose
    bool HasDotsReactions() const;  // a speed change or a bump is under way
    void DotsReactionsStep();

protected:
    CharacterStatus characterStatus = CharacterStatus::OnTube;
    CharInteractionStatus charInteractionStatus = CharInteractionStatus::Normal;
};

}  // namespace flumeway
