#include "game/meta/shop/chests/ChestRoomManager.h"

#include "engine/core/Random.h"
#include "engine/scene/Scene.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/shop/chests/ChestroomController.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/CollectableSpawnManager.h"
#include "game/race/track/LevelContent.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/SceneManager.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(ChestRoomManager)

void ChestRoomManager::OnStart() {
    EventBus::OnReadyToRace.Add(this, &ChestRoomManager::OnReadyToRace);
    EventBus::OnRaceStart.Add(this, &ChestRoomManager::OnRaceStart);
    EventBus::OnGameCompleted.Add(this, &ChestRoomManager::ClearSpawnedTrackCollectables);
}

void ChestRoomManager::OnReadyToRace() {
    IsActive = LevelManager::IsNormalMode() && FeatureManager::IsOn(&FeatureConfiguration::Chestroom);
}

// Some levels have a key of their own. Who cannot keep it now would take it for nothing.
static bool ShowKeysOfLevel(bool canKeep) {
    bool hasKey = false;
    for (const Ref<CollectableController>& pickup : Scenes::FindComponents<CollectableController>()) {
        if (pickup->Owner().Tag() != "chestKey") continue;
        pickup->Owner().SetActive(canKeep);
        hasKey = canKeep;
    }
    return hasKey;
}

void ChestRoomManager::OnRaceStart() {
    KeyCollected = false;
    KeySpawned =
        ShowKeysOfLevel(CanCollectKey() && ChestroomController::Instance()->KeysCount() < ChestroomController::MaxKeys);
    const Ref<SceneManager> track = SceneManager::Registered();
    if (!IsActive || (track && track->Content().SuppressRandomCollectables())) return;
    KeySpawned = ChestroomController::Instance()->CanSpawnKey();
    if (!KeySpawned) return;
    ClearSpawnedTrackCollectables();
    SpawnStaticKeyInTrack();
}

void ChestRoomManager::SpawnStaticKeyInTrack() {
    AnalyticsController::TrackChestRoomKeySpawned(DataManager::GetRaceSettings().ComingRace());
    const ChestroomConfig& config = *ChestroomController::Instance()->Config;
    CollectableSpawnManager& spawner = *CollectableSpawnManager::Instance();
    const LevelRandom::Scope scope;
    CollectableSpawnManager::Collectable onPad;
    if (config.KeySpawnInBouncePadChance > Random::Value() &&
        spawner.TrySpawnCollectableOnBouncePad(CollectableType::KeysBig, 1, onPad) > 0 && onPad)
        return placed.push_back(&onPad->Owner());
    const auto row = spawner.SpawnCollectablesWithResult(
        CollectableType::Coins, config.KeyPlacementLevelPercentage, config.GoldCoinsBeforeKey + 1, false,
        CollectableSpawnManager::DistanceBetweenCollectables, config.MaxRepositions,
        config.RepositionDistancePercentage, CollectableType::Keys);
    for (const auto& one : row)
        if (one) placed.push_back(&one->Owner());
}

void ChestRoomManager::ClearSpawnedTrackCollectables() {
    for (; !placed.empty(); placed.pop_back()) Destroy(placed.back());
}

bool ChestRoomManager::CanCollectKey() const {
    return FeatureManager::Configuration().Chestroom.Config().UnlimitedKeysPerRace ||
           ChestroomController::Instance()->LastCollectedLevel.Value() != RaceManager::Instance()->raceNumber;
}

void ChestRoomManager::CollectKey() {
    if (!CanCollectKey()) return;
    ChestroomController& keys = *ChestroomController::Instance();
    keys.LastCollectedLevel.SetValue(RaceManager::Instance()->raceNumber);
    keys.CollectKey(1);
    SoundEffect::PlayKeySpawn();
    HapticManager::Apply(HapticEvent::PlayerLanded);
    IsActive = false;
    KeyCollected = true;
    AnalyticsController::TrackChestRoomKeyCollected(DataManager::GetRaceSettings().ComingRace());
}

}  // namespace flumeway
