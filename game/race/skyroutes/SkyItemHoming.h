// Pickups of sky routes fly to the player who took them; in the race's steps, since what they bring may charge the
// shark.
#pragma once

#include "engine/async/Task.h"
#include "engine/scene/SceneObject.h"

namespace flumeway {

struct SkyItemHoming {
    static bool IsReady();  // the routes' rules are loaded
    static void ChaseAndDestroy(engine::SceneObject& item);
    // Straight towards the rider, at so many metres a second. False when it is gone, or cancelled.
    static engine::Task<bool> ChaseAsync(engine::Ref<engine::SceneObject> item, float homeSpeed, engine::CancelToken);
};

}  // namespace flumeway
