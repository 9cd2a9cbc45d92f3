#include "game/race/riders/TouchManager.h"

#include "engine/scene/Loop.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/GameInputManager.h"

namespace flumeway {

using namespace engine;

FIELDS(TouchManager)

void TouchManager::OnCreate() {
    SingletonMB::OnCreate();
    if (!IsDuplicateInstance()) Loop::Sync().Add(this, &TouchManager::Read);
}

void TouchManager::Read() {
    const Ref<GameManager> game = GameManager::Registered();
    const Ref<GameInputManager> input = GameInputManager::Registered();
    if (!game || !game->GameInitialized || !TouchActive || !isInputEnabled || !input || !IsActiveAndEnabled()) return;
    if (input->PointerDown) {
        lastPosition = input->PointerPosition;
        OnTouchDown.Raise({});
    } else if (input->PointerUp) {
        OnTouchUp.Raise({});
    } else if (input->PointerHeld) {
        const Vector2 delta = input->PointerPosition - std::exchange(lastPosition, input->PointerPosition);
        OnTouchDrag.Raise(delta);
    }
}

}  // namespace flumeway
