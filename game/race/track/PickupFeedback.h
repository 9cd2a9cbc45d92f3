// What all pickups have in common when they are taken: an effect,
// and a visual that flies to the player or shrinks away.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/SceneObject.h"

namespace flumeway {

class FxObject;

struct PickupFeedback {
    using Object = engine::Ref<engine::SceneObject>;
    using Effect = engine::Ref<FxObject>;
    static constexpr float DESTROY_SCALE_DURATION = 0.15f;

    // One of the shared effects; false without it, or without their manager. `at` may be none: then `otherwise`.
    static bool PlayPooled(Effect shared, Object at, engine::SceneObject& otherwise, bool turned = false);
    // On its way to the player it moves in the race's steps, and is drawn evenly between them.
    static void SetFlying(engine::SceneObject& pickup, bool isFlying);
    static engine::TweenHandle ShrinkAway(engine::SceneObject& object, std::function<void()> then);
};

// Where the player is, for what comes and goes with the distance: the rider's body, else its controller; may be none.
engine::Ref<engine::SceneObject> FindPlayerPlace();

}  // namespace flumeway
