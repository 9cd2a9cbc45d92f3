// Pickups of sky routes fly to the player who took them.
#pragma once

#include "engine/scene/SceneObject.h"

namespace flumeway {

struct SkyItemHoming {
    static bool IsReady();  // the routes' rules are loaded
    static void ChaseAndDestroy(engine::SceneObject& item);
};

}  // namespace flumeway
