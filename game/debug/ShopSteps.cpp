#include "game/debug/ShopSteps.h"

#include "engine/system/Script.h"
#include "game/meta/shop/chests/ChestroomController.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/race/flow/phases/DataManager.h"

namespace flumeway {

using namespace engine;

static Task<> SetKeysHeld(Json step) {
    ChestroomController::Instance()->SetKeysCount(int(step["keys"].AsInteger()));
    co_return;
}

static Task<> SetRacesPassed(Json step) {
    RaceSettings settings = DataManager::GetRaceSettings();
    settings.RaceNum = int(step["races"].AsInteger());
    DataManager::SetRaceSettings(settings);
    co_return;
}

static Task<> SetGemsHeld(Json step) {
    CurrencyManager::Instance()->SetBalance(CurrencyType::Gems, int(step["gems"].AsInteger()), TransactionPlacement::cheat);
    co_return;
}

void ShopSteps::Add() {
    Script::AddStep("keys", SetKeysHeld, "number");
    Script::AddStep("races", SetRacesPassed, "number");
    Script::AddState("keys", [] { return std::to_string(ChestroomController::Instance()->KeysCount()); });
    Script::AddStep("gems", SetGemsHeld, "number");
}

}  // namespace flumeway
