#include "game/presentation/effects/StandsOnPool.h"

#include "game/presentation/effects/FxObject.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/PoolController.h"

namespace flumeway {

using namespace engine;

FIELDS(StandsOnPool)

void StandsOnPool::OnCreate() {
    if (const Ref<FxObject> effect = GetComponent<FxObject>()) effect->OnSpawned.Add(this, &StandsOnPool::Begin);
}

void StandsOnPool::OnLateFrame() {
    if (!place) {
        place = Pose{Owner().Position(), YawOnly(Owner().Rotation())};
        const Ref<GameManager> game = GameManager::Registered();
        if (game && game->poolController) place->position.y = game->poolController->WaterHeightAt(place->position);
    } else if (Pose{Owner().Position(), Owner().Rotation()} == stood) {
        return;
    }
    Owner().SetPlace(place->position, place->rotation);
    stood = {Owner().Position(), Owner().Rotation()};
}

}  // namespace flumeway
