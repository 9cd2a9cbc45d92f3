#include "game/race/rivals/BotController.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/GameObjectPool.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/profiles/PlayerProfile.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharacterVisualContainer.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerCharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

FIELDS(BotController, characterController)

namespace {

float PlayersDistance() {
    const Ref<PlayerController> player = PlayerController::Registered();
    return player && player->characterController ? player->characterController->pathFollower->FollowerDistancePassed
                                                 : 0;
}

}  // namespace

void BotController::OnEnable() {
    Listen(EventBus::OnRaceStart, &BotController::OnRaceStart);
    Listen(EventBus::OnGameCompleted, &BotController::OnGameCompleted);
    visual = GetComponent<CharVisualController>();
}

void BotController::OnDestroy() { Destroy(Profile); }

void BotController::InitBot(int index, float offset, float rotation) {
    BotIndex = index;
    SpawnOffset = offset;
    SpawnRotation = rotation;
    RacePosition = -1;  // he may have another skin, which doesn't wear the leader's crown yet
    EndRevival();
    BotCharController& rider = *characterController;
    rider.InitCharacter();
    rider.SetDefaultSpeed(0);
    if (!std::exchange(callbacksInitialized, true)) {
        rider.SetDisableControlCallback([this] { DisableControl(); });
        rider.SetEnableControlCallback([this] { EnableControl(); });
        rider.SetJumpedCallback([this](bool isSuicide, Racer killer, bool playerBumpedBot, bool isTrampJump) {
            CharacterJumped(isSuicide, killer, playerBumpedBot, isTrampJump);
        });
        rider.SetKilledCallback([this](Racer dead) { KilledSomeone(dead); });
        rider.SetImpactCallback([this] { ImpactCallback(); });
        rider.SetLandedCallback([this] { LandedCallback(); });
        rider.SetControlFeedback([this](float newRotation) { ControlFeedback(newRotation); });
        rider.SetGameOverTriggeredCallback([this] { GameOverTriggered(); });
    }
    rider.SetFollowOffset(SpawnOffset);
    rider.SetCurrentRotation(rotation);
    FinishedRace = false;
}

void BotController::StartBot() {
    EnableControl();
    TriggeredGameOver = false;
    BotCharController& rider = *characterController;
    rider.CharVisualContainer->SetLocalPlace(CharacterVisualContainer::TransportElevation(), {});
    rider.SetFollowOffset(SpawnOffset);
    rider.StartCharacter();
    rider.ForceLand();
    rider.SetCurrentRotation(SpawnRotation);
}

void BotController::KilledSomeone(Racer deadChar) {
    EventBus::OnCharacterKill.Raise(characterController->Tally().killedAmount, Racer(characterController), deadChar);
}

void BotController::ControlFeedback(float rotation) { characterController->ControlCharacter(rotation, 0, 0); }
void BotController::ReviveCharacter(float raceDistance) { characterController->ReviveCharacter(raceDistance, false); }
void BotController::SetDifficultySpeed(float speed) { characterController->SetDifficultySpeed(speed); }
void BotController::SetRaceSpeed(float speed) { characterController->SetRaceSpeed(speed); }

void BotController::SetRacePosition(int position) {
    if (std::exchange(RacePosition, position) != position) characterController->RacePositionUpdated(position);
}

// A fallen bot comes back behind the player, but not while the player is offered a revival of his own.
void BotController::GameOverTriggered() {
    if (!StartedRace || FinishedRace || std::exchange(TriggeredGameOver, true)) return;
    DisableControl();
    characterController->FreezeCharacter();
    const float seconds =
        FeatureManager::HasConfiguration() ? FeatureManager::Configuration().SmartBots.Config().BotsReviveDuration : 0;
    revival = Tween(seconds)
                  .Clock(TweenClock::Physics)
                  .Link(*this)
                  .OnComplete([this] { StartRoutine(ReviveWhenRaceRuns()); })
                  .Start();
}

Routine BotController::ReviveWhenRaceRuns() {
    while (!GameManager::GameStarted() && StartedRace) co_await NextPhysicsStep();
    if (TriggeredGameOver && StartedRace) Revive();
}

void BotController::Revive() {
    constexpr float NearestBehind = 10, FurthestBehind = 15;
    EnableControl();
    RepositionBehindPlayer(PlayersDistance() -
                           RaceDeterminism::Range(characterController->RaceStream(), NearestBehind, FurthestBehind));
    TriggeredGameOver = false;
}

void BotController::RepositionBehindPlayer(float raceDistance) {
    constexpr float MaxRotation = 70;
    if (LandingAheadPlayer) return;
    BotCharController& rider = *characterController;
    rider.SetFollowOffset(raceDistance);
    rider.UnFreezeCharacter();
    rider.pathFollower->StartFollow();
    rider.charRigidController->Body().SetKinematic(true);
    rider.charRigidContainer->SetPosition(rider.pathFollower->Owner().Position());
    rider.ForceLand();
    rider.SetCurrentRotation(RaceDeterminism::Range(rider.RaceStream(), -MaxRotation, MaxRotation));
}

void BotController::LandAheadPlayer(float raceDistance) {
    constexpr float Ahead = 50;
    if (LandingAheadPlayer || !Owner().IsActiveInTree()) return;
    LandingAheadPlayer = true;
    characterController->SetLandAheadPosition(raceDistance > 0 ? raceDistance : PlayersDistance() + Ahead);
}

// Skins of ice and water.

void BotController::StarFreezing(Template skin) {
    constexpr Vector3 Above{0, 0.5f, 0};
    characterController->FreezeCharacter();
    characterController->Pause(true);  // who still falls stands where he lands
    ReturnFreezeSkinToPool();
    SceneObject& container = visual->characterVisualContainer->Owner();
    if (!container.IsBelow(*characterController->charRigidContainer)) return;  // he is seen on the camera's glass
    freezeSkin = GameObjectPool::GetOrCreatePool(skin)->Pop(container.Position() + Above, {}, &container);
}

void BotController::StartWhirlpool(Template skin, float seconds) {
    StarFreezing(skin);
    characterController->RotateCharacter(seconds);
}

void BotController::Unfreeze() {
    if (characterController->CharacterAlive()) characterController->UnFreezeCharacter();
    ReturnFreezeSkinToPool();
}

void BotController::ReturnFreezeSkinToPool() {
    if (freezeSkin) GameObjectPool::ReturnOrDestroy(freezeSkin);
    freezeSkin = nullptr;
}

}  // namespace flumeway
