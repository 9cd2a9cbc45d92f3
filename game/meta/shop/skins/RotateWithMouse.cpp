/*
 * Turns its owner about the y axis with the pointer, then lets it spin out or return to the
 * rotation it was created with. OnFrame starts and follows a drag and EndDrag ends it.
 * _rotationHandle holds the motion that runs without a finger, which a new drag or a reset cancels
 * first, so that the two don't both write the rotation.
 */
#include "game/meta/shop/skins/RotateWithMouse.h"

#include "engine/core/Time.h"
#include "game/foundation/motion/Motions.h"
#include "game/meta/missions/special/views/SpecialMissionsRewardPreviewManager.h"
#include "game/meta/shop/skins/ShopItemsPreviewManager.h"
#include "game/race/riders/GameInputManager.h"

namespace flumeway {

using namespace engine;

FIELDS(RotateWithMouse)

void RotateWithMouse::SetTurnable(bool value, bool isInstant) {
    isTurnable = value;
    if (!value) ResetRotation(isInstant);
}

void RotateWithMouse::ResetRotation(bool isInstant) {
    _rotationHandle.Cancel();
    if (isInstant) return Owner().SetLocalRotation(resetRotation);
    const float seconds = ShopItemsPreviewManager::Instance()->Config().rotationResetDuration;
    _rotationHandle = Tween(Owner().LocalRotation(), resetRotation, seconds,
                            [this](Quaternion turn) { Owner().SetLocalRotation(turn); })
                          .Ease(Ease::OutQuad)
                          .Link(*this)
                          .Start();
}

// The screen hears of a finger in the same frame as this does, but perhaps later: a drag begins with any held one.
void RotateWithMouse::OnFrame() {
    if (!isTurnable) return;
    const ShopItemsPreviewManager& stage = *ShopItemsPreviewManager::Instance();
    const Ref<SpecialMissionsRewardPreviewManager> reward = SpecialMissionsRewardPreviewManager::Registered();
    // A drag already begun goes on without the zone flags; only its start needs one of them.
    if (!isDragging && !stage.IsTouchingPreviewZone() && !(reward && reward->IsTouchingPreviewZone())) return;
    const GameInputManager& input = *GameInputManager::Instance();
    const Vector2 pointer = input.PointerPosition;
    if (!input.PointerHeld && !input.PointerDown) return EndDrag(pointer);
    // The first frame of a drag has no earlier position to measure from, so it only stops the
    // running motion and notes the pointer.
    if (std::exchange(isDragging, true)) {
        const float way = GameInputManager::FingerWay(pointer - lastMousePosition).x;
        // With a speed of 10, a way of 6 pixels in a frame of 0.02 seconds gives -6 * 10 * 0.02 =
        // -1.2 degrees.
        const float degrees = -way * stage.Config().rotationSpeed * Time::Delta();
        Owner().SetLocalRotation(Owner().LocalRotation() * Quaternion::Euler(0, degrees, 0));
    } else {
        _rotationHandle.Cancel();
    }
    lastMousePosition = pointer;
}

void RotateWithMouse::EndDrag(Vector2 pointer) {
    constexpr float SpinSeconds = 1;
    ShopItemsPreviewManager& stage = *ShopItemsPreviewManager::Instance();
    stage.SetTouchingPreviewZone(false);
    if (!std::exchange(isDragging, false)) return;
    // The full length of the last step sets the force and its x only the direction: with a
    // multiplier of 1, a way of 3 across and 4 down spins by 5 degrees.
    const float force =
        GameInputManager::FingerWay(pointer - lastMousePosition).Length() * stage.Config().forceMultiplier;
    _rotationHandle = BlendableMotion::LocalRotateBy(
        &Owner(), {0, pointer.x >= lastMousePosition.x ? -force : force, 0}, SpinSeconds, Ease::OutQuad);
}

}  // namespace flumeway
