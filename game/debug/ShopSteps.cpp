#include "game/debug/ShopSteps.h"

#include "engine/system/Script.h"
#include "game/meta/shop/chests/ChestroomController.h"

namespace flumeway {

using namespace engine;

static Task<> SetKeysHeld(Json step) {
    ChestroomController::Instance()->SetKeysCount(int(step["keys"].AsInteger()));
    co_return;
}

void ShopSteps::Add() {
    Script::AddStep("keys", SetKeysHeld, "number");
    Script::AddState("keys", [] { return std::to_string(ChestroomController::Instance()->KeysCount()); });
}

}  // namespace flumeway
