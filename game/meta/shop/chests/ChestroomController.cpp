/*
 * Holds the player's keys, stored between sessions, and decides when a race may offer another.
 * Keys come in through CollectKey, which enforces the cap, stores the count and then tells
 * listeners, analytics and missions; FillUp goes the same way. The prize list may be replaced at
 * start from remote configuration.
 */
#include "game/meta/shop/chests/ChestroomController.h"

#include "engine/input/Input.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

FIELDS(ChestroomController, Config, chestsConfig)

namespace {

bool IsTextEdited() {
    const Ref<EventSystem> events = EventSystem::Current();
    // Each lookup passes null on, so without an event system, a selection or an input field the
    // answer is false.
    const Ref<SceneObject> chosen = events ? events->Selected() : nullptr;
    const Ref<InputField> field = chosen ? chosen->GetComponent<InputField>() : nullptr;
    return field && field->IsFocused();
}

}  // namespace

void ChestroomController::OnStart() {
    const std::string& prizes = FeatureManager::Configuration().Chestroom.Config().ChestsConfigurationJson;
    // An empty setting keeps the prizes that the asset came with.
    if (!prizes.empty()) chestsConfig->ImportFromJson(prizes);
}

void ChestroomController::OnFrame() {
    if (Input::IsKeyDown(Key::X) && !IsTextEdited()) CollectKey(1);
}

bool ChestroomController::CanSpawnKey() const {
    const ChestRoomRemoteConfig& room = FeatureManager::Configuration().Chestroom.Config();
    if (KeysCount() >= MaxKeys) return false;
    // Widened to 64 bits so that the sum cannot overflow. With the last key in race 10 and an
    // interval of 2, race 13 is the first to qualify.
    return room.UnlimitedKeysPerRace ||
           int64_t(LastCollectedLevel.Value()) + room.KeyInRaceInterval < RaceManager::Instance()->raceNumber;
}

void ChestroomController::CollectKey(int qty) {
    // All or nothing: with two keys held, a request for two more is refused whole, not cut to one.
    if (KeysCount() >= MaxKeys || KeysCount() + qty > MaxKeys)
        return TolvexBrume::LogException(
            std::logic_error("Chest room key collection rejected because it exceeds the key cap."));
    SetKeysCount(KeysCount() + qty);
    OnKeyCollected.Raise(KeysCount());
    TolvexBrume::TrackCustomEventWithContext("chestroom_key_collected");
    MissionsReportController::ReportMission(MissionsType::Keys, MissionsReportParamType::Amount, std::to_string(qty));
}

void ChestroomController::FillUp() {
    // Asks for exactly the gap, so CollectKey does not refuse it; at the cap nothing happens.
    if (KeysCount() < MaxKeys) CollectKey(MaxKeys - KeysCount());
}

int ChestroomController::GetChestroomChestCardPackCardQuantity() const {
    // The first pack in the list speaks for all of them; without one the answer is 0.
    const auto pack = std::ranges::find_if(chestsConfig->ChestPrizes, &ChestroomPrize::IsCardPack);
    return pack == chestsConfig->ChestPrizes.end() ? 0 : pack->currencyValue;
}

bool ChestroomController::IsChestroomKeyLevel(int level) const {
    // A positive missingLevels holds keys back. UpdateChestroomKeySpawnCounter lowers it by one,
    // and ChestroomKeyCollected clears it.
    return FeatureManager::IsOn(&FeatureConfiguration::Chestroom) && level >= Config->KeyFirstSpawn &&
           missingLevels.Value() < 1;
}

}  // namespace flumeway
