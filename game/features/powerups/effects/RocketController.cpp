/*
 * Flies one duck from the shooter to a rival ahead. SetTarget resets it and starts SetUp, which
 * waits for a tube and the delay, then places the duck and its path follower and sets canMove.
 * After that OnPhysicsStep advances the straight line, the weave and the speed, FollowerUpdate
 * steers along the slide and may change the rival, and OnLateFrame places only the visible part.
 * Strike, a timeout or the lack of a rival ends in DisablePowerUp, which clears canMove.
 */
#include "game/features/powerups/effects/RocketController.h"

#include "engine/core/Time.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/foundation/FeatureManager.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/presentation/effects/FxManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/ILevelGenerator.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

FIELDS(RocketController, GO, pathFollower, HitVFX, ShowingDelay, durationToReachTarget_V1, maxDuration, duckStartSpeed,
       duckMaxSpeed, DistanceAcceleration, hitDistance, sideMovmentSpeed, xPosFactor, yPosFactor, xRotFactor, hopHeight)

Vector3 RocketController::TargetPlace() const { return target_CharController->CharVisualContainer->Position(); }
float RocketController::distanceFromTarget() const {
    // Infinity keeps a duck without a rival from ever passing the hit test.
    return target_CharController ? Distance(Owner().Position(), TargetPlace()) : Infinity;
}

bool RocketController::targetIsWorking() const {
    return target_CharController && target_CharController->pathFollower->FollowerDistancePassed >
                                        shooter_CharController->pathFollower->FollowerDistancePassed;
}

void RocketController::SetTarget(CharController& shooter, Ref<BotController> bot, float delay) {
    // While canMove is false the step, the follower's callback and the late frame all do nothing,
    // so values from an earlier flight are not acted on before SetUp is through.
    isDisabled = canMove = isCentered = false;
    currentTime_V1 = currnetDuration = tubePos = 0;
    dir = 1;
    shooter_CharController = &shooter;
    GO->SetActive(false);
    StartRoutine(SetUp(bot, delay));
}

Routine RocketController::SetUp(Ref<BotController> bot, float delay) {
    const Ref<CharController> shooter = shooter_CharController;
    while (!shooter->IsOnTube()) co_await RaceDeterminism::NextStep();
    co_await RaceDeterminism::WaitSeconds(delay);
    // The rival may have gone during the waits above, so it is checked only now.
    if (!bot) co_return DisablePowerUp();
    target_CharController = bot->characterController;
    currentSpeed = duckStartSpeed;

    const float from = shooter->pathFollower->FollowerDistancePassed;
    // The follower becomes a sibling of the duck, not its child. Otherwise placing the duck would
    // move the axis that it is placed by.
    pathFollower->Owner().SetParent(Owner().Parent().Get());
    pathFollower->InitFollower();
    pathFollower->FollowBraidStrandOf(*shooter->pathFollower);
    pathFollower->SetFollowOffsetDistance(from);
    // The follower stands still until RideTheSlide finds the duck on its weave.
    pathFollower->SetSpeed(0);
    pathFollower->StartFollow();
    pathFollower->SetFollowerUpdateCallback([this] { FollowerUpdate(); });
    pathFollower->SetReachedLastTubeEndCallback([this] { DisablePowerUp(); });

    // The axis starts halfway to the rival: with the shooter at 100 and the rival at 160 it begins
    // at 130.
    pathFollower->FollowerDistancePassed =
        from + Abs(target_CharController->pathFollower->FollowerDistancePassed - from) / 2;
    startPos_V1 = shooter->CharVisualContainer->Position();
    Owner().SetPlace(startPos_V1, shooter->CharVisualContainer->Rotation());
    GO->SetLocalPlace({}, {});
    GO->SetActive(true);
    canMove = true;
    // The duck flies either way, but it is heard and felt only if there is a rival to chase.
    if (targetIsWorking() && !GameManager::Instance()->FindAvailableEnemies(1, *pathFollower).empty()) {
        SoundEffect::Play_RubberDuck();
        HapticManager::Apply(HapticEvent::PlayerLanded);
    } else if (const Ref<PowerUpView> view = PowerUpView::Registered();
               view && FeatureManager::IsOn(&FeatureConfiguration::HybridMeta)) {
        view->StopPowerUp();
    }
}

void RocketController::OnPhysicsStep() {
    constexpr float CatchUpSpeed = 30;
    if (!canMove) return;
    CloseIn();
    // CloseIn may have struck or given up, and then the rest of the step must not touch a flight
    // that is over.
    if (!canMove) return;
    currnetDuration += Time::FixedStep();
    tubePos += sideMovmentSpeed * Time::FixedStep() * float(dir);
    // The direction comes from the side the duck is on. Merely flipping it could turn the duck
    // outwards again if one step did not bring it back within 1. At a rate of 2 per second, a
    // crossing from -1 to 1 takes a second.
    if (Abs(tubePos) > 1) dir = tubePos > 0 ? -1 : 1;
    if (currnetDuration >= maxDuration) return DisablePowerUp();
    if (!isCentered || !target_CharController) return;
    const float share = currnetDuration / maxDuration;
    // Far off, the speed climbs from the shooter's to 30 above the rival's. With 20 and 22,
    // halfway through maxDuration, it is 36. Within FinalApproach it goes from duckStartSpeed to
    // duckMaxSpeed instead.
    currentSpeed = distanceFromTarget() > FinalApproach ? Lerp(shooter_CharController->followSpeed,
                                                               target_CharController->followSpeed + CatchUpSpeed, share)
                                                        : Lerp(duckStartSpeed, duckMaxSpeed, share);
    pathFollower->SetSpeed(currentSpeed);
}

void RocketController::FollowerUpdate() {
    constexpr float HomingRate = 30;  // per second
    if (!canMove) return;
    if (!targetIsWorking()) {
        // The rival is gone or has fallen behind the shooter. The search starts from the follower,
        // and the new rival is steered at from the next update on. The straight line keeps its
        // clock, so the change does not lengthen the flight.
        const auto& ahead = GameManager::Instance()->FindAvailableEnemies(1, *pathFollower);
        if (ahead.empty()) return DisablePowerUp();
        target_CharController = ahead.front()->characterController;
        return;
    }
    const float distance = distanceFromTarget();
    if (distance <= hitDistance) return Strike();
    if (distance > FinalApproach) return RideTheSlide(distance);
    Owner().LookAt(TargetPlace());
    // With steps of 0.02 s this covers 0.6 of the remaining way each time: 1 m becomes 0.4 m, then
    // 0.16 m.
    Owner().SetPosition(Lerp(Owner().Position(), TargetPlace(), Time::FixedStep() * HomingRate));
}

void RocketController::RideTheSlide(float distance) {
    constexpr float BelowAxis = 1.523f, NearEnough = 0.5f;
    const SceneObject& axis = pathFollower->Owner();
    // The height grows with the distance from the middle, so the path is a V across the slide.
    // With the default factors, tubePos 0.5 is 1 m aside and 1.023 m below the axis, and tubePos 1
    // is 2 m aside and 0.523 m below.
    const Vector3 weave = axis.Position() + axis.Right() * (tubePos * xPosFactor) +
                          Vector3::Up() * (Abs(tubePos * yPosFactor) - BelowAxis);
    Owner().SetRotation(axis.Rotation() * Quaternion::Euler(0, 0, xRotFactor * tubePos));
    if (!isCentered && Distance(weave, Owner().Position()) <= NearEnough) {
        isCentered = true;
        pathFollower->SetSpeed(currentSpeed);
    }
    if (isCentered) return Owner().SetPosition(weave);
    // A DistanceAcceleration of 0 means no haste, and is kept out of the division. With steps of
    // 0.02 s the share below is 0.3 without haste and 0.9 at full haste.
    const float haste = DistanceAcceleration > 0 ? Clamp01(distance / DistanceAcceleration) : 0;
    const float share = (2 * haste + 1) * Time::FixedStep() * 15;
    pathFollower->SetSpeed(0);
    Owner().SetPosition(Slerp(Owner().Position(), weave, share));
    // At a share of 1 or more the duck is already on its weave; OnPhysicsStep then sets the
    // follower's speed.
    isCentered = share >= 1;
}

// On the straight line.
void RocketController::CloseIn() {
    // durationToReachTarget_V1 must be above 0, as it divides here and in OnLateFrame.
    const float share = currentTime_V1 / durationToReachTarget_V1;
    if (target_CharController) {
        // The end of the line is read anew at each step, so it moves with the rival, and with a
        // new rival too.
        Owner().SetPosition(Lerp(startPos_V1, TargetPlace(), share));
        Owner().LookAt(TargetPlace());
    } else {
        FlyStraight(share);
    }
    currentTime_V1 += Time::FixedStep();
    if (currentTime_V1 < durationToReachTarget_V1) return;
    if (target_CharController) Strike();
    else DisablePowerUp();
}

// Its rival is gone, and no step has found it another yet.
void RocketController::FlyStraight(float share) {
    constexpr float Ahead = 20, DegreesPerSecond = 5;
    Owner().SetPlace(Lerp(startPos_V1, Owner().Position() + Owner().Forward() * Ahead, share),
                     Owner().Rotation() * Quaternion::Euler(0, DegreesPerSecond * Time::FixedStep(), 0));
    // OnLateFrame places the visible part only while there is a rival, so here it has to be put
    // back onto the duck.
    GO->SetLocalPlace({}, {});
}

// Needs a rival: both callers come here only with one. DisablePowerUp stands last, as it switches
// the object off.
void RocketController::Strike() {
    SoundEffect::PlayDuckHitSFX();
    FxManager::Instance()->Play(HitVFX, TargetPlace());
    CharsIteractionManager::Instance()->RocketBotCollided(*target_CharController->charRigidController);
    DisablePowerUp();
}

// The line begins where the player was, which is soon behind the camera. So the duck is shown on a hop that begins
// where the player is, and that ends with the line.
void RocketController::OnLateFrame() {
    if (!canMove || !target_CharController) return;
    // Frames fall between steps, so the time since the last step is added. At 0.5 s on a line of 1
    // s, a frame 0.01 s later shows a share of 0.51.
    const float sinceStep = RaceDeterminism::FrameTime() - RaceDeterminism::Time();
    const float share = Clamp01((currentTime_V1 + sinceStep) / durationToReachTarget_V1);
    const SceneObject& shooter = *shooter_CharController->CharVisualContainer;
    const Vector3 way = TargetPlace() - shooter.Position();
    // The sine is 0 at both ends and 1 in the middle, so the hop leaves from the shooter and comes
    // down on the rival. A hopHeight of 3 gives 3 m at half the way.
    const Vector3 hop = (Vector3::Up() * hopHeight + shooter.Right() * (tubePos * xPosFactor)) * Sin(share * Pi);
    // Only GO is moved. The owner's position, which the distance tests use, is left alone.
    GO->SetPlace(shooter.Position() + way * share + hop,
                 Quaternion::LookRotation(way) * Quaternion::Euler(0, 0, -xRotFactor * tubePos));
}

void RocketController::DisablePowerUp() {
    if (!TryDisable()) return;
    canMove = false;
    pathFollower->StopFollow();
    const Ref<LevelManager> level = LevelManager::Registered();
    if (level && level->PathFallowListener) level->PathFallowListener->RemoveFollower(pathFollower);
    Owner().SetActive(false);
}

}  // namespace flumeway
