#include "game/debug/ShopSteps.h"

#include "engine/system/Script.h"
#include "game/meta/shop/chests/ChestroomController.h"
#include "game/meta/shop/upgrades/UpgradeManager.h"

namespace flumeway {

using namespace engine;

static Task<> SetKeysHeld(Json step) {
    ChestroomController::Instance()->SetKeysCount(int(step["keys"].AsInteger()));
    co_return;
}

// No configuration shows them.
static Task<> ShowOldUpgrades(Json) {
    UpgradeManager::Instance()->SetEnabled(true);
    UpgradeManager::Instance()->ShowUpgradeCanvas();
    co_return;
}

void ShopSteps::Add() {
    Script::AddStep("oldUpgrades", ShowOldUpgrades, "boolean");
    Script::AddStep("keys", SetKeysHeld, "number");
    Script::AddState("keys", [] { return std::to_string(ChestroomController::Instance()->KeysCount()); });
}

}  // namespace flumeway
