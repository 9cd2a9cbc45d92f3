// The end of the track, the jump into the pool, and the way back onto the slide after a fall.
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/GroundHit.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/RiderDuties.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"

namespace flumeway {

using namespace engine;

namespace {

// Carries a rider off the end of the track into the pool, and puts a fallen one back on the slide.
// From the last tube it turns and jumps; from a lane beside the pool the player gets a computed
// throw, while a rival is steered by a routine at each physics step. Entering the water records
// the finish once per stay in the pool. A revival clears jumps and boosts first, then places the
// follower, the body and the visible pose in that order, since each is set from the one before.
constexpr float NearPoolSqrDistance = 0.01f;

Vector3 WayToPool(Vector3 from) {
    const Ref<GameManager> game = GameManager::Registered();
    const Ref<SceneObject> water = game && game->poolController ? game->poolController->PoolWater : nullptr;
    // Points down, with a negative y, while the rider is above the water. Without a pool it is
    // zero, which callers take as no direction to go.
    return water ? water->Position() - from : Vector3{};
}

Vector3 Level(Vector3 way) { return {way.x, 0, way.z}; }

bool IsAskewToPool(Vector3 facing, Vector3 toWater) {
    constexpr float FurthestPool = 60, StraightEnough = 0.97f;  // metres; the cosine of 14 degrees
    const float squared = Level(toWater).LengthSquared();
    // The near limit, 0.1 m squared, also keeps a zero vector from being normalized. At 30 m,
    // facing 20 degrees off gives a cosine of about 0.94 and counts as askew; 10 degrees off gives
    // 0.98 and does not.
    return squared > NearPoolSqrDistance && squared < FurthestPool * FurthestPool &&
           Dot(Level(facing).Normalized(), Level(toWater).Normalized()) < StraightEnough;
}

// For the look alone, since its finish is recorded: at its full speed a rival would glide across the whole island.
Routine GlideIntoPool(Ref<CharController> rival) {
    constexpr float Scatter = 6;  // metres round the middle
    // Drawn once, before the loop, so the rival keeps one aim point all the way down; from its own
    // race stream, so the race repeats.
    const Vector3 aside =
        Quaternion::Euler(0, RaceDeterminism::Range(rival->RaceStream(), 0.0f, 360.0f), 0) * Vector3(0, 0, Scatter);
    while (rival->CharacterAlive() && !rival->IsOnTube() && !rival->enteredPool()) {
        CharRigidController& rigid = *rival->charRigidController;
        const Vector3 toWater = WayToPool(rival->GetCurrentPosition());
        // At or below the water there is no fall left to time. A missing pool ends the routine
        // here too.
        if (toWater.y >= 0) co_return;
        const float seconds = rigid.EstimateFinishJumpFallTime(rigid.Body().LinearVelocity().y, -toWater.y);
        // Level distance over time left: 20 m with 2 seconds to fall needs 10 m/s. Worked out anew
        // each step, so it corrects itself.
        if (seconds > 0) rigid.HoldLaunchDirection(toWater + aside, Level(toWater + aside).Length() / seconds);
        co_await NextPhysicsStep();
    }
}

}  // namespace

void CharController::ReachedLastTube() {
    // Who has only just landed on the last metres still faces the way he flew, and would dive onto the island.
    const Vector3 toWater = WayToPool(charRigidContainer->Position());
    // The turn has to precede the jump. Only the level part of the way is used, so the rider is
    // not tipped towards the water.
    if (LevelManager::IsNormalMode() && IsAskewToPool(charRigidContainer->Forward(), toWater))
        charRigidContainer->SetRotation(Quaternion::LookRotation(Level(toWater)));
    FinishJump();
    RecordFinish();
}

void CharController::RecordFinish() {
    // Can run twice for one rider, at the last tube and again in the water; nothing here filters
    // the second report.
    if (const Ref<RaceManager> race = RaceManager::Registered()) race->OnCharReachFinishLine(this);
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    if (elimination && elimination->IsEnabled()) elimination->ReportPlayerQualification(this);
}

void CharController::FinishJump() {
    // Set before anything is raised, so listeners already see a rider in its finish jump.
    isInFinishJump = true;
    if (IsBoosting()) duties->boosts.ForceStopBoosting();
    SetCharacterStatus(CharacterStatus::CutTubeJumped);
    if (IsPlayer()) EventBus::OnFinishJumpStart.Raise();
    EventBus::OnFinishJumpStart_CharController.Raise(Racer(this));
    duties->owner.FinishJump.Raise();
    duties->jumps.DoJump({.ignoreSharkMode = true});
    EnableOuterTubeCollision(false);
}

// The finish of a lane that ends beside the pool: the player is thrown so that it comes down in the middle, a rival
// jumps off under its glider.
void CharController::ReachedLaneFinish() {
    if (!CharacterAlive() || !IsOnTube()) return;
    if (!IsPlayer()) {
        // If the shark ride cannot be ended yet, the rival does not jump in this call.
        if (!duties->shark.TryEndSharkModeAtTrackEnd()) return;
        // The jump goes first, because GlideIntoPool stops as soon as it finds the rival on a
        // tube.
        duties->jumps.JumpAlone();
        StartRoutine(GlideIntoPool(this));
        return;
    }
    const Vector3 toWater = WayToPool(charRigidContainer->Position()), way = Level(toWater);
    if (way.LengthSquared() > NearPoolSqrDistance) Follower().SetRotation(Quaternion::LookRotation(way));
    FinishJump();
    // Only the race hears of it here; the elimination round is told by RecordFinish once the rider
    // is in the water.
    if (const Ref<RaceManager> race = RaceManager::Registered()) race->OnCharReachFinishLine(this);
    if (const Ref<GameManager> game = GameManager::Registered()) game->DisableTouch();
    if (const Ref<PlayerController> player = PlayerController::Registered()) player->ResetSharkMode();
    if (way.LengthSquared() <= NearPoolSqrDistance || Body().IsKinematic()) return;
    // Read after FinishJump, so that the lift of the jump counts in the fall time.
    const float upward = Body().LinearVelocity().y;
    const float seconds = charRigidController->EstimateFinishJumpFallTime(upward, -toWater.y);
    // Only the level speed is replaced. A way of 12 by 16 m in 2 seconds gives 6 and 8 m/s, and
    // the rise is kept.
    if (seconds > 0) Body().SetLinearVelocity({way.x / seconds, upward, way.z / seconds});
}

void CharController::PoolWaterEntered() {
    duties->flights.PoolEntered();
    // Sets the flag and looks at its old value in one step, so touching the water again neither
    // records nor splashes twice.
    if (std::exchange(isInPool, true)) return;
    RecordFinish();
    charRigidController->PoolWaterEntered(true);
}

void CharController::PoolWaterExit() {
    if (IsPlayer()) Body().SetKinematic(true);
    charVisualController->CharacterAnimationIdleSwim();
}

void CharController::StandUp(bool stars, bool isFloor) {
    constexpr float BelowPool = 0.65f;
    if (const Ref<CameraController> camera = CameraController::Registered()) camera->SetFlyingFx(false);
    const Ref<GameManager> game = GameManager::Registered();
    bool isWet = isFloor;
    if (isFloor && game && game->poolController) {
        const Vector3 at = charRigidContainer->Position();
        const std::optional<float> beach = game->poolController->BeachHeightAt(at);
        isWet = !beach;
        // Sand wins over water. Otherwise the rider stands 0.65 below the surface: water at 2 puts
        // it at 1.35.
        const float height = beach ? *beach : game->poolController->WaterHeightAt(at) - BelowPool;
        charRigidContainer->SetPosition({at.x, height, at.z});
        if (isWet) charRigidController->SplashIntoWater();
    }
    // Keeps the heading but drops pitch and roll from the fall, so it stands upright.
    charRigidContainer->SetEuler({0, charRigidContainer->Euler().y, 0});
    charVisualController->CharacterAnimationStandUp(stars);
    if (IsPlayer()) RestartGroundHit(groundHitFx, isWet);
}

void CharController::ReviveCharacter(float raceDistance, bool) {
    duties->jumps.ForgetCutTube();
    ++tally.ReviveCount;
    duties->flights.CancelCutTubeGuidedJump();
    duties->jumps.Suppress(0);
    // Must come before SetFollowOffset, which places the rider at the adjusted distance.
    raceDistance = pathFollower->AdjustReviveDistanceForCutTubeStart(raceDistance);
    if (IsBoosting()) duties->boosts.ForceStopBoosting();
    SetCharacterStatus(CharacterStatus::OnTube);
    isAlive = true;
    isPaused = false;
    duties->landing.BrakeOnLanding(false);
    SetFollowOffset(raceDistance);
    SetCurrentRotation(0);
    charRigidController->Init();
    charRigidController->StickToTube();
    // Reads the follower's heading, so it has to wait until SetFollowOffset has moved the
    // follower.
    ResetTubePoseAfterRevive();
    duties->jumps.StopAnimations();
    charVisualController->IdleAnimation();
    pathFollower->StartFollow();
    duties->tubes.TubeCollisionCheckingEnabled = true;
    EnableOuterTubeCollision(false);
}

void CharController::ResetTubePoseAfterRevive() {
    CharVisualContainer->SetLocalEuler({});
    charRigidContainer->SetLocalEuler({0, Follower().LocalEuler().y, 0});
    // Snapped, so the roll from before the fall does not ease out in view.
    SnapControlRoll(0);
    if (IsPlayer()) duties->pose.SnapCharControlAlignmentToSpline();
    else duties->pose.CharControlUpdatePos();
    duties->pose.RaycastCharVisualPos();
    if (charVisualController->humanoidController)
        charVisualController->humanoidController->Owner().SetLocalPlace({}, {});
}

void CharController::ActivateSlingshotMode(Vector3 position, float airDrag, float mass) {
    charRigidContainer->SetPosition(position);
    SetCharacterStatus(CharacterStatus::InSlingshot);
    charRigidController->PrepareForSlingshot(airDrag, mass);
    charVisualController->ExitPoolDivePose();
}

void CharController::CheckPassedDistance() {
    const Ref<ScoreManager> score = ScoreManager::Registered();
    // Place 0 is the leader; other riders leave the slider alone.
    if (CurrentRacePos() == 0 && score) score->UpdateLeaderSliderPos(pathFollower->FollowerDistancePassed);
}

// In a race the display gives the crown, by the place that it shows.
void CharController::RacePositionUpdated(int newPosition) {
    racePosition = newPosition;
    if (!GameManager::GameStarted()) charVisualController->UpdateFirst3Effects(newPosition);
}

}  // namespace flumeway
