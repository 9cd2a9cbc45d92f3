/*
 * Turns wheels by the race clock and breaks the blades that riders touch. A wheel stands still
 * until one of its two Initialize methods has stored speed and starting angles; after that
 * StepStarted sets the angle at each step and OnFrame between steps. Blade and wheel share the
 * blade's collider: SetBroken turns it off, and UpdateColliders asks IsBroken before turning it on
 * again.
 */
#include "game/race/flow/mechanics/MovingObstacles.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/space/Collider.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/effects/FxObject.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/sdk/TolvexBrume.h"

#include <stdexcept>

namespace flumeway {

using namespace engine;

FIELDS(MovingObstacleConfiguration, _showDebugLogs, obstacleTemplates, _spawnChance, _rotationSpeed)
FIELDS(MovingObstacleLevelMechanic, _config)
FIELDS(MovingObstacleSingleBlade, blade, brokenblade, breakVFX)
FIELDS(BladeInfo, collider, emptyObject)
FIELDS(MovingObstacleBlades, anchor, bladesInfo)

Ref<SceneObject> MovingObstacleConfiguration::GetObstaclePrefab() const {
    // An empty list is answered before the draw, so it uses up no chance.
    return obstacleTemplates.empty() ? nullptr
                                     : obstacleTemplates[size_t(Random::Range(0, int(obstacleTemplates.size())))];
}
// Flips before it returns, so the first call gives -1. The sign lives in the asset, and wheels
// that share the asset alternate among themselves.
int MovingObstacleConfiguration::GetRotationDirection() { return direction = -direction; }

void MovingObstacleLevelMechanic::Process(Tube, const TubeList&) {
    if (_config && _config->_showDebugLogs) Log::Error("Moving Obstacle Level Mechanic Processed !");
}
void MovingObstacleLevelMechanic::Dispose() {
    if (_config && _config->_showDebugLogs) Log::Error("Moving Obstacle Level Mechanic Disposed !");
}

// One blade.

void MovingObstacleSingleBlade::SetBroken(bool broken) {
    isBroken = broken;
    if (const Ref<BoxCollider> box = GetComponent<BoxCollider>()) box->SetEnabled(!broken);
    if (breakVFX) {
        const Ref<FxObject> effect = breakVFX->GetComponent<FxObject>();
        // The effect is despawned while its object is still active, and spawned only after the
        // object was activated. In the other order it would be called on an inactive object.
        if (effect && !broken) effect->Despawn();
        breakVFX->SetActive(broken);
        if (effect && broken) effect->Spawn();
    }
    if (blade) blade->SetActive(!broken);
    if (brokenblade) brokenblade->SetActive(broken);
}

void MovingObstacleSingleBlade::OnRacerTriggerEnter(Ref<Collider> racerBox) {
    if (!racerBox || !racerBox->Owner().HasTag("character")) return;
    const Ref<CharRigidController> body = racerBox->FindAbove<CharRigidController>();
    const Ref<CharController> rider = body ? body->charController : nullptr;
    if (!rider) return;
    // The blade breaks for whichever rider touched it, before the kind is looked at. A bot is then
    // only told of the hit, without event, sound or haptics, and kinds other than bot and player
    // get nothing more.
    SetBroken(true);
    if (rider->charType() == CharController::CharType::Bot) return rider->ObstacleTriggered(&Owner());
    if (rider->charType() != CharController::CharType::Player) return;
    EventBus::OnWallHit.Raise();
    const Ref<PlayerController> player = PlayerController::Registered();
    // A player who is a ghost or on a wave still breaks the blade and gets event, sound and
    // haptics, but isn't told of the obstacle.
    if (!player || (!player->isGhost && !player->isOnWave)) rider->ObstacleTriggered(&Owner());
    AudioLibrary::PlayFromPoolSFX(SFXAudioType::bumpBoxV2);
    HapticManager::Apply(HapticEvent::BoosterPickUp);
}

// The wheel.

void MovingObstacleBlades::OnEnable() {
    Listen(RaceDeterminism::StepStarted(), &MovingObstacleBlades::StepStarted);
    Listen(RaceDeterminism::RaceClockStarted(), &MovingObstacleBlades::RaceClockStarted);
}

void MovingObstacleBlades::Initialize(float speed) {
    _updateCollidersDuringRotation = true;
    StartTurning(speed, DEFAULT_ROTATION_DURATION);
}

void MovingObstacleBlades::InitializeForSlingshot(float speed) {
    constexpr float Duration = 1;
    // In this mode steps don't touch the colliders, so blades below the hub keep theirs as they
    // are.
    _updateCollidersDuringRotation = false;
    _keepsAngleOnClockRestart = true;
    StartTurning(speed, Duration);
}

void MovingObstacleBlades::StartTurning(float speed, float duration) {
    // Returns before _turnsOnRaceClock is set, so a wheel without an anchor isn't started and Turn
    // doesn't reach for what is missing.
    if (!anchor || bladesInfo.empty())
        return TolvexBrume::LogException(
            std::logic_error("Invalid setup. Make sure anchor and bladesInfo are properly assigned."));
    _rotationSpeed = speed;
    _rotationDuration = duration;
    _turnsOnRaceClock = true;
    // Has to be read before the first Turn, which adds its angle to this base.
    _anchorBaseEuler = anchor->LocalEuler();
    Turn(RaceDeterminism::Time());
}

void MovingObstacleBlades::Turn(float time) {
    // Worked out from the time and not added up, so frame rate leaves no trace. At speed 1 and 10
    // seconds a turn, time 12.5 gives 450 degrees, wrapped to 90; at speed -1 it gives 270.
    _angle =
        Repeat(_angleOffset + _rotationSpeed * FULL_ROTATION_DEGREES * time / _rotationDuration, FULL_ROTATION_DEGREES);
    anchor->SetLocalEuler(_anchorBaseEuler + Vector3{_angle, 0, 0});
}

void MovingObstacleBlades::StepStarted() {
    if (!_turnsOnRaceClock) return;
    // Frames may have turned the anchor to a time between steps. It is set to the step's own time
    // first, so that the heights in UpdateColliders don't depend on frames.
    Turn(RaceDeterminism::Time());
    if (_updateCollidersDuringRotation) UpdateColliders();
}

void MovingObstacleBlades::OnFrame() {
    if (_turnsOnRaceClock) Turn(RaceDeterminism::FrameTime());
}

void MovingObstacleBlades::RaceClockStarted() {
    // When the clock begins again at 0, the offset alone gives the angle, so a wheel that stood at
    // 200 degrees goes on from 200.
    if (_turnsOnRaceClock && _keepsAngleOnClockRestart) _angleOffset = _angle;
}

void MovingObstacleBlades::UpdateColliders() {
    for (const BladeInfo& info : bladesInfo) {
        if (!info.collider || !info.emptyObject) continue;
        const Ref<MovingObstacleSingleBlade> single = info.collider->GetComponent<MovingObstacleSingleBlade>();
        const bool isAbove = info.emptyObject->Position().y >= anchor->Position().y;
        // A point level with the hub counts as above. Without the question for IsBroken, the next
        // step would turn a broken blade's collider on again.
        info.collider->SetEnabled(isAbove && !(single && single->IsBroken()));
    }
}

}  // namespace flumeway
