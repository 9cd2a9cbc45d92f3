#include "game/race/track/PickupFeedback.h"

#include "engine/scene/SmoothMotion.h"
#include "game/presentation/effects/FxManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

bool PickupFeedback::PlayPooled(Effect shared, Object at, SceneObject& otherwise, bool turned) {
    const Ref<FxManager> effects = FxManager::Registered();
    if (!shared || !effects) return false;
    const Vector3 place = at ? at->Position() : otherwise.Position();
    if (turned) effects->Play(shared, place, otherwise.Rotation());
    else effects->Play(shared, place);
    return true;
}

void PickupFeedback::SetFlying(SceneObject& pickup, bool isFlying) {
    Ref<SmoothMotion> picture = pickup.GetComponent<SmoothMotion>();
    if (!picture && isFlying) picture = &pickup.AddComponent<SmoothMotion>();
    if (picture) picture->SetEnabled(isFlying);
}

TweenHandle PickupFeedback::ShrinkAway(SceneObject& object, std::function<void()> then) {
    const Ref<SceneObject> shrinking = &object;
    return Tween(object.LocalScale(), Vector3::Zero(), DESTROY_SCALE_DURATION,
                 [=](Vector3 scale) { shrinking->SetLocalScale(scale); })
        .Ease(Ease::InOutBounce)
        .Link(object)
        .OnComplete(std::move(then))
        .Start();
}

Ref<SceneObject> FindPlayerPlace() {
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!player) return nullptr;
    const Ref<CharController> rider = player->characterController;
    const Ref<CharRigidController> body = rider ? rider->charRigidController : nullptr;
    return body ? &body->Owner() : &player->Owner();
}

}  // namespace flumeway
