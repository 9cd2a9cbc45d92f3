// What a racer does when its body touches something, and how a fall or the pool ends its race.
#include "engine/core/Time.h"
#include "engine/space/Collider.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/effects/NewVFXRuntimeSwap.h"
#include "game/race/bridge/DotsContactSync.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/PlayerCharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/RiderTouches.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

// Only racers that still take part in a running race touch anything.
bool CharRigidController::TakesPart() const {
    return charController && GameManager::GameStarted() && charController->ActiveCharacter() &&
           charController->CharacterAlive();
}

void CharRigidController::OnDotsWallHit(Vector3 normal) {
    if (TakesPart()) charController->BounceOffTubeOuterSide(true, normal);
}

// A rival may land, fall to the ground or dive into the pool while the player is offered a revival.
static bool IsPlayerDown() {
    const Ref<CharController> player = PlayerController::Rider();
    return !GameManager::GameStarted() && player && !player->CharacterAlive();
}

void CharRigidController::OnDotsTubeContact(Ref<TubeSceneController> tube, bool entered) {
    const bool lands = charController && !IsPlayer() && !charController->IsOnTube() && IsPlayerDown();
    if (!tube || (!TakesPart() && !lands)) return;
    if (!entered) charController->CharacterExitedTube(tube);
    else if (PlayerController::Registered()) charController->CharacterEnteredTube(tube);
}

void CharRigidController::HandleTriggerEnter(Ref<Collider> other) {
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!other || !player) return;
    if (IsPlayerDown() && !IsPlayer()) {
        if (other->Owner().Tag().starts_with("gameOver")) return GameOverTriggered.Raise();
        const bool dives = other->Owner().HasTag("poolWater") && RaceManager::Instance()->HasFinished(charController);
        if (dives) return charController->PoolWaterEntered();
    }
    if (!TakesPart()) return;
    RiderTouches::Feel({.body = *this,
                        .rider = *charController,
                        .playerRider = dynamic_cast<PlayerCharController*>(charController.Get()),
                        .player = *player,
                        .thing = *other,
                        .object = other->Owner(),
                        .isGhostOrWave = player->isGhost || player->isOnWave});
}

void CharRigidController::HandleTriggerExit(Ref<Collider> other) {
    if (other && TakesPart() && other->Owner().HasTag("airRing")) StopAirBoost();
}

void CharRigidController::StartAirBoost(Vector3 direction) {
    airBoostDirection = direction;
    const Ref<CameraController> camera = CameraController::Registered();
    if (!std::exchange(isAirBoosting, true) && IsPlayer() && camera) camera->CamSpeedParticles();
}

void CharRigidController::StopAirBoost() {
    if (!std::exchange(isAirBoosting, false)) return;
    const Ref<CameraController> camera = CameraController::Registered();
    if (IsPlayer() && camera) camera->StopCamSpeedParticles();
}

void CharRigidController::MeetRacer(SceneObject& other) {
    const Ref<CharRigidController> racer = other.GetComponent<CharRigidController>();
    const Ref<CharsIteractionManager> rules = CharsIteractionManager::Registered();
    if (!racer || !racer->charController || !rules) return;
    if (charController->IsOnTube() && racer->charController->IsOnTube() && racer->charController->ActiveCharacter())
        rules->CharsCollided(*this, *racer);
}

// A fall. For the player it ends the race, unless the finish lies behind.
void CharRigidController::GameOver(bool isFloor) {
    if (!IsPlayer()) {
        if (LevelManager::CurrentMode() == LevelMode::Slingshot) {
            if (const Ref<SlingshotModeManager> slingshot = SlingshotModeManager::Registered())
                slingshot->NotifyBotFinished(charController);
        } else if (charController->isFinishJump()) {
            if (const Ref<RaceManager> race = RaceManager::Registered()) race->OnCharReachFinishLine(charController);
        }
        return GameOverTriggered.Raise();
    }
    const Ref<PlayerController> player = PlayerController::Registered();
    if (GameManager::GameStarted() && charController->CharacterAlive() && player && !player->IsInvisible) {
        const bool isNormal = LevelManager::IsNormalMode();
        if ((isNormal && charController->IsOnTube()) || charController->IsAirRescueFlightActive()) return;
        if (isNormal && charController->isFinishJump()) {
            ReportFinishJumpOnKillFloor();
            charController->PoolWaterEntered();
            if (!GameManager::GameStarted()) return;
        }
        player->GameOver(isFloor);
    }
    GameOverTriggered.Raise();
}

// A finish jump that misses the water is a fault of the level: what is known of it is reported.
void CharRigidController::ReportFinishJumpOnKillFloor() {
    const Ref<GameManager> game = GameManager::Registered();
    const Ref<PoolController> pool = game ? game->poolController : nullptr;
    Ref<Collider> water;
    if (pool)
        for (const Ref<Collider>& collider : pool->Owner().FindAllBelow<Collider>(true))
            if (!water && collider->Owner().HasTag("poolWater")) water = collider;
    const char* const state = !pool                              ? "no pool"
                              : !water                           ? "no trigger"
                              : !water->Owner().IsActiveInTree() ? "inactive"
                              : water->IsEnabled()               ? "on"
                                                                 : "off";
    float outside = -1, belowTop = 0;
    if (const auto* const box = dynamic_cast<BoxCollider*>(water.Get())) {
        const Vector3 scale = box->Owner().WorldScale(), half = box->Size() * 0.5f;
        const Vector3 at = box->Owner().ToLocal(Owner().Position()) - box->Center();
        const Vector3 away = Max(Vector3{Abs(at.x), Abs(at.y), Abs(at.z)} - half, Vector3{});
        outside = (away * Vector3{Abs(scale.x), Abs(scale.y), Abs(scale.z)}).Length();
        belowTop = Abs(scale.y) * (half.y - at.y);
    }
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    TolvexBrume::LogException(std::logic_error(
        Format("Finish jump reached the kill floor: lane={0} enteredPool={1} water={2} contact={3} outside={4:F1} "
               "belowTop={5:F1} pools={6} fps={7:F0}",
               elimination && elimination->QualificationEnded() ? "main" : "side", charController->enteredPool(), state,
               water ? DotsRaceSimulation::Contacts().DescribeContact(water) : std::string_view("-"), outside, belowTop,
               PoolController::RegisteredCount(), 1 / Max(Time::SmoothDelta(), 0.0001f))));
}

// The pool: down to the ground, up again, and swimming.

void CharRigidController::PoolWaterEntered(bool shouldFloat) {
    useGravity = false;
    if (const Ref<NewVFXRuntimeSwap> effects = NewVfx()) effects->SetPoolWaterEntered(true);
    PoolWaterEnteredRoutineC.Stop();
    StopFlyingRoutineC();
    const Ref<PlayerController> player = PlayerController::Registered();
    if (shouldFloat)
        PoolWaterEnteredRoutineC = StartRoutine(PoolWaterEnteredRoutine(player && player->isFinishedWithCollider));
}

Routine CharRigidController::PoolWaterEnteredRoutine(bool finishedWithCollider) {
    constexpr float SinkSeconds = 2, SwimSeconds = 0.3f, ExitSeconds = 3, ExitPitch = -30, BelowSurface = 0.1f,
                    ExitWay = 10;
    if (finishedWithCollider && IsPlayer() && newPoolWaterEffectsFx) PlayPooledFx(newPoolWaterEffectsFx);
    else if (PoolWaterEffects) PoolWaterEffects->SetActive(true);
    Body().SetLinearVelocity({});
    const Ref<GameManager> game = GameManager::Registered();
    const Ref<SceneObject> water = game && game->poolController ? game->poolController->PoolWater : nullptr;
    if (!water) co_return;

    Vector3 from = Owner().Position(), to = from + Owner().Forward();
    const float fromPitch = Owner().Euler().x;
    to.y = water->Position().y - float(RaceDeterminism::Range(charController->RaceStream(), 13, 15));
    float begin = RaceDeterminism::Time();
    for (float part = 0; part < 1;) {
        part = (RaceDeterminism::Time() - begin) / SinkSeconds;
        const Vector3 angles = Owner().Euler();
        Owner().SetPlace(Lerp(from, to, part), Quaternion::Euler(LerpAngle(fromPitch, 0, part), angles.y, angles.z));
        co_await NextPhysicsStep();
    }
    charController->charVisualController->CharacterAnimationSwim();
    co_await RaceDeterminism::WaitSeconds(SwimSeconds);
    if (!water) co_return;  // another world may have come meanwhile

    from = Owner().Position();
    to = {from.x, water->Position().y - BelowSurface, from.z};
    if (!finishedWithCollider) to += Owner().Forward() * ExitWay;
    if (Bounds surface; !IsPlayer() && game->poolController->TryGetWaterSurfaceBounds(surface))  // not in the rim
        to = MoveTowards(Vector3{surface.center.x, to.y, surface.center.z}, to, surface.extents.x * 0.8f);
    begin = RaceDeterminism::Time();
    for (float part = 0; part < 1;) {
        part = (RaceDeterminism::Time() - begin) / ExitSeconds;
        const Vector3 angles = Owner().Euler();
        Owner().SetPlace(Lerp(from, to, PoolExitCurve.Evaluate(part)),
                         Quaternion::Euler(Clamp01(3 * part) * ExitPitch, angles.y, angles.z));
        co_await NextPhysicsStep();
    }
    Owner().SetPosition(to);
    charController->PoolWaterExit();
    PlayPooledFx(poolWaterExitEffectsFx);
}

}  // namespace flumeway
