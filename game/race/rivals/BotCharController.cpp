#include "game/race/rivals/BotCharController.h"

#include "game/debug/CheatsMenu.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerCharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

using namespace engine;

FIELDS(BotCharController, botController)

namespace {

const CharController* PlayersRider() {
    const Ref<PlayerController> player = PlayerController::Registered();
    return player ? player->characterController.Get() : nullptr;
}

}  // namespace

Ref<PlayerProfile> BotCharController::GetProfile() const { return botController ? botController->Profile : nullptr; }
bool BotCharController::IsRotationClamped() const {
    return IsBotSharkRiding() || *CheatsMenu::AvoidBotsAccidentalJumps;
}

void BotCharController::OnEnable() {
    CharController::OnEnable();
    Listen(EventBus::OnCountDownFinish, &BotCharController::OnCountDownFinish);
}

void BotCharController::OnDisable() {
    CharController::OnDisable();
    _dotsMovementActive = false;
}

void BotCharController::OnCountDownFinish() {
    _dotsMovementActive = true;
    _dotsMovementStarted = false;
}

void BotCharController::InitCharacter() {
    _nextLaneHopTime = 0;
    CharController::InitCharacter();
    if (botController) charVisualController->SetVisual(false, botController->Profile, false);
}

void BotCharController::ExpireRaceTimers() {
    CharController::ExpireRaceTimers();
    _nextLaneHopTime = 0;
}

void BotCharController::ReachedLastTube() {
    CharController::ReachedLastTube();
    if (botController) botController->ReachedLastTubeEnd();
}

void BotCharController::ReachedLaneFinish() {
    if (!CharacterAlive() || !IsOnTube()) return;
    RecordFinish();
    if (botController) botController->ReachedLastTubeEnd();
    CharController::ReachedLaneFinish();
}

void BotCharController::Impact() {
    CharController::Impact();
    if (botController) botController->CharacterGorImpact();
}

void BotCharController::ObstacleTriggered(Transform obstacle) {
    if (!CharacterAlive()) return;
    if (IsVisibleByGameCamera() && IsNearPlayer()) AudioLibrary::PlayFromPoolSFX(SFXAudioType::bumpBoxV2);
    CharController::ObstacleTriggered(obstacle);
}

bool BotCharController::IsVisibleByGameCamera() const {
    constexpr float OnScreenBehindDistance = 11, OnScreenAheadDistance = 160;
    const CharController* const player = PlayersRider();
    const float ahead =
        pathFollower->FollowerDistancePassed - (player ? player->pathFollower->FollowerDistancePassed : 0);
    return ahead >= -OnScreenBehindDistance && ahead <= OnScreenAheadDistance;
}

bool BotCharController::IsNearPlayer() const {
    const CharController* const player = PlayersRider();
    return player &&
           Distance(charRigidContainer->Position(), player->GetCurrentPosition()) < CalculateNearPlayerThreshold();
}

float BotCharController::CalculateNearPlayerThreshold() {
    constexpr float NearPlayerDistanceThresholdFor1SecondInterval = 75, MaxNearPlayerDistanceThreshold = 30;
    if (!FeatureManager::HasConfiguration()) return 0;
    const float interval =
        FeatureManager::Configuration().PerformanceConfig.Config().OptimizedMovementUpdateIntervalInSeconds;
    return Clamp(interval * NearPlayerDistanceThresholdFor1SecondInterval, 0.0f, MaxNearPlayerDistanceThreshold);
}

bool BotCharController::DotsMovementTicking() {
    if (!_dotsMovementActive || !CharacterAlive()) return false;
    _dotsMovementStarted |= pathFollower->IsFollowing();
    return _dotsMovementStarted;
}

void BotCharController::DotsMovementStep() {
    if (botController) botController->UpdatePassedDistance(pathFollower->FollowerDistancePassed);
    TryLaneHop();
}

// Now and then a bot flies over to a lane beside its own.
void BotCharController::TryLaneHop() {
    constexpr float LaneHopMinInterval = 6, LaneHopMaxInterval = 14;
    if (!botController || !botController->StartedRace || !botController->ControlEnabled || !IsOnTube()) return;
    const Ref<LevelManager> level = LevelManager::Registered();
    const Ref<SceneManager> generator = level ? level->DefaultLevelGenerator : nullptr;
    if (!generator || generator->LaneCount() < 2 || !FeatureManager::IsOn(&FeatureConfiguration::LevelGeneration))
        return;
    const float now = RaceDeterminism::Time();
    const bool isPlanned = _nextLaneHopTime > 0;
    if (isPlanned && now < _nextLaneHopTime) return;
    _nextLaneHopTime = now + RaceDeterminism::Range(RaceStream(), LaneHopMinInterval, LaneHopMaxInterval);
    const int lane = isPlanned ? pathFollower->ResolveLaneIndex(*generator) : -1;
    if (lane < 0) return;
    const int rank = SceneManager::LaneSignedRank(lane), side = RaceDeterminism::Value(RaceStream()) < 0.5f ? 1 : -1;
    for (const int wanted : {rank + side, rank - side})
        for (int i = 0; i < generator->LaneCount(); ++i) {
            if (SceneManager::LaneSignedRank(i) != wanted) continue;
            if (const TubeList* const target = generator->GetLaneSequence(i)) TryGuidedJumpToLane(*target);
            return;
        }
}

}  // namespace flumeway
