// What a racer does when its body touches something, and how a fall or the pool ends its race.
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
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PlayerCharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/AirRingController.h"
#include "game/race/track/BoosterController.h"
#include "game/race/track/CollectableTypes.h"
#include "game/race/track/DecoElementComponent.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/sdk/TolvexBrume.h"
#include "engine/core/Time.h"
#include "engine/space/Collider.h"

namespace flumeway {

using namespace engine;

namespace {

template <class T>
Ref<T> OnOrAbove(const Collider& collider) {
    return collider.FindAbove<T>();
}

}  // namespace

// Only racers that still take part in a running race touch anything.
bool CharRigidController::TakesPart() const {
    return charController && GameManager::GameStarted() && charController->ActiveCharacter &&
           charController->CharacterAlive;
}

void CharRigidController::OnDotsWallHit(Vector3 normal) {
    if (TakesPart()) charController->BounceOffTubeOuterSide(true, normal);
}

void CharRigidController::OnDotsTubeContact(Ref<TubeSceneController> tube, bool entered) {
    if (!tube || !TakesPart()) return;
    if (!entered) charController->CharacterExitedTube(tube);
    else if (PlayerController::Registered()) charController->CharacterEnteredTube(tube);
}

void CharRigidController::HandleTriggerEnter(Ref<Collider> other) {
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!other || !player || !TakesPart()) return;
    SceneObject& object = other->Owner();
    const std::string_view tag = object.Tag();
    CharController& rider = *charController;
    auto* const playerRider = dynamic_cast<PlayerCharController*>(&rider);  // null for bots
    const bool isGhostOrWave = player->isGhost || player->isOnWave;

    // In the air a racer's box and its sphere may meet a pickup in the same step; the first has taken it.
    const bool isPickup = tag == "powerup" || tag == "gem" || tag == "chestKey" || tag == "coin";
    if (isPickup && !other->IsEnabled()) return;

    if (tag == "powerup") {
        const Ref<ICollectable> collectable = playerRider && !isGhostOrWave ? OnOrAbove<ICollectable>(*other) : nullptr;
        if (!collectable) return;
        collectable->Collect();
        rider.PowerUpTriggered({});
    } else if (tag == "gem") {
        if (playerRider) playerRider->GemTriggered(OnOrAbove<ICollectable>(*other));
    } else if (tag == "chestKey") {
        const Ref<ICollectable> key = other->FindBelow<ICollectable>(true);
        if (playerRider && key) playerRider->ChestKeyTrackTriggered(key);
    } else if (tag == "coin") {
        rider.CoinTriggered(other->GetComponent<ICollectable>());
    } else if (tag == "character") {
        if (!isGhostOrWave) MeetRacer(object);
    } else if (tag == "booster") {
        if (!player->isOnWave) rider.BoosterTriggered(OnOrAbove<BoosterController>(*other));
    } else if (tag == "obstacle") {
        if (playerRider) EventBus::OnWallHit.Raise();
        if (!playerRider || !isGhostOrWave) rider.ObstacleTriggered(&object);
    } else if (tag == "pendulum") {
        rider.PendulumTriggered(object);
    } else if (tag == "roof") {
        rider.RoofTriggered();
    } else if (tag == "gameOver") {
        GameOver(true);
    } else if (tag == "gameOverObject") {
        GameOver(false);
    } else if (tag == "poolWater") {
        rider.PoolWaterEntered();
    } else if (tag == "poolCollectable") {
        if (playerRider) player->PoolCollectableHit();
    } else if (tag == "jetstream") {
        if (isGhostOrWave) return;
        EventBus::OnHitSprinkler.Raise();
        if (playerRider) EventBus::OnPlayerHitSprinkler.Raise();
        rider.JetStreamTriggered();
    } else if (tag == "airRing") {
        const Ref<AirRingController> ring = other->GetComponent<AirRingController>();
        if (!ring) return;
        airBoostDirection = object.Forward() + Vector3{0, ring->boostAmount, 0};
        const Ref<CameraController> camera = CameraController::Registered();
        if (!std::exchange(isAirBoosting, true) && playerRider && camera) camera->CamSpeedParticles();
    } else if (tag == "keyCollectable") {
        if (playerRider) player->KeyCollectableTriggered(object);
    } else if (tag == "WallAvoid") {
        if (playerRider) EventBus::OnWallAvoid.Raise();
    } else if (tag == "poolFireworks" || tag == "waterSplash" || tag == "poolConfetti") {
        Ref<DecoElementComponent> decoration = OnOrAbove<DecoElementComponent>(*other);
        if (!decoration) decoration = other->FindBelow<DecoElementComponent>(true);
        if (decoration) decoration->NotifyCharacterCollision(this);
    }
}

void CharRigidController::HandleTriggerExit(Ref<Collider> other) {
    if (other && TakesPart() && other->Owner().HasTag("airRing")) StopAirBoost();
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
    if (charController->IsOnTube() && racer->charController->IsOnTube() && racer->charController->ActiveCharacter)
        rules->CharsCollided(*this, *racer);
}

// A fall. For the player it ends the race, unless the finish lies behind.
void CharRigidController::GameOver(bool isFloor) {
    if (!IsPlayer()) {
        if (LevelManager::CurrentMode() == LevelMode::Slingshot) {
            if (const Ref<SlingshotModeManager> slingshot = SlingshotModeManager::Registered())
                slingshot->NotifyBotFinished(charController);
        } else if (charController->isFinishJump) {
            if (const Ref<RaceManager> race = RaceManager::Registered()) race->OnCharReachFinishLine(charController);
        }
        return GameOverTriggered.Raise();
    }
    const Ref<PlayerController> player = PlayerController::Registered();
    if (GameManager::GameStarted() && charController->CharacterAlive && player && !player->IsInvisible) {
        const bool isNormal = LevelManager::IsNormalMode();
        if ((isNormal && charController->IsOnTube()) || charController->IsAirRescueFlightActive()) return;
        if (isNormal && charController->isFinishJump) {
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
               elimination && elimination->QualificationEnded() ? "main" : "side", charController->enteredPool, state,
               water ? DotsRaceSimulation::Contacts().DescribeContact(water) : std::string_view("-"), outside, belowTop,
               PoolController::RegisteredCount(), 1 / Max(Time::UnscaledDelta(), 0.0001f))));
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
    co_await Seconds(SwimSeconds);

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
