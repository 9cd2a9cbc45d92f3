#include "game/ui/VirtualJoystick.h"

#include "engine/core/Log.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/RectTransform.h"
#include "game/foundation/FeatureManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/GameInputManager.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/TouchManager.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

FIELDS(VirtualJoystick, _joystickBaseRect, _joystickHandleRect, _canvas, handleRange, deadZone, alwaysHideVisuals)
FIELDS(JoystickArcRotator, arcTransform, rotationOffset)

namespace {

constexpr int NoFinger = -1, SimulatedFinger = -99;

void Place(RectTransform& rect, Vector2 at) { rect.Owner().SetLocalPosition({at.x, at.y, 0}); }

}  // namespace

void VirtualJoystick::OnStart() {
    if (!_canvas || !_joystickBaseRect || !_joystickHandleRect) {
        Log::Error("VirtualJoystick requires a Canvas in parent hierarchy!");
        return Component::SetEnabled(false);
    }
    Show(false);
    if (!IsFeatureOn()) SetEnabled(false);
}

bool VirtualJoystick::IsFeatureOn() { return FeatureManager::IsOn(&FeatureConfiguration::VirtualJoystick); }

void VirtualJoystick::SetEnabled(bool on) {
    isEnable = on && IsFeatureOn();
    if (!isEnable) {
        EndTouch();
        return Owner().SetActive(false);
    }
    const Ref<GameInputManager> input = GameInputManager::Registered();
    if (_activeFingerId == NoFinger && input && input->TouchCount() == 1) {
        const PointerTouch touch = input->GetActiveTouch(0);
        BeginTouch(touch.position, touch.fingerIndex);
    }
    Owner().SetActive(true);
}

bool VirtualJoystick::MayBeTouched() const {
    const Ref<TouchManager> touches = TouchManager::Registered();
    const Ref<GameManager> game = GameManager::Registered();
    const Ref<LevelManager> level = LevelManager::Registered();
    return isEnable && touches && touches->TouchActive && game && game->GameInitialized &&
           !(level && level->IsSlingshotMode());
}

void VirtualJoystick::OnFrame() {
    const Ref<PlayerController> player = PlayerController::Registered();
    const Ref<GameInputManager> input = GameInputManager::Registered();
    const bool isAlive = player && player->characterController && player->characterController->CharacterAlive();
    if ((!MayBeTouched() || !isAlive) && isVisible) Show(false);
    if (!isEnable || !input) return;
    for (int i = 0; i < input->TouchCount(); ++i) {
        const PointerTouch& touch = input->GetActiveTouch(i);
        if (_activeFingerId == NoFinger && touch.phase == TouchPhase::Began)
            return BeginTouch(touch.position, touch.fingerIndex);
        if (_activeFingerId == touch.fingerIndex && !touch.IsOver()) return UpdateTouch(touch.position);
    }
    if (_activeFingerId != NoFinger && (_activeFingerId != SimulatedFinger || input->TouchCount() > 0)) EndTouch();
}

Vector2 VirtualJoystick::ToBaseSpace(Vector2 screenPosition) const {
    Vector2 local;
    if (RectTransform* const parent = RectTransform::Of(*_joystickBaseRect->Owner().Parent()))
        parent->ScreenToLocal(screenPosition, local);
    return local;
}

void VirtualJoystick::BeginTouch(Vector2 screenPosition, int finger) {
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!MayBeTouched() || (player && player->characterController && player->characterController->enteredPool()))
        return;
    _activeFingerId = finger;
    basePosition = ToBaseSpace(screenPosition);
    Show(true);
    Place(*_joystickBaseRect, basePosition);
    UpdateTouch(screenPosition);
}

void VirtualJoystick::SimulateTouchStart(Vector2 screenPosition) { BeginTouch(screenPosition, SimulatedFinger); }

// The handle may be drawn further off than the direction grows.
void VirtualJoystick::UpdateTouch(Vector2 screenPosition) {
    constexpr float handleMaxOvershoot = 150;
    const Vector2 way = ToBaseSpace(screenPosition) - basePosition;
    const float length = way.Length();
    const Vector2 handle =
        length > handleRange ? way / length * (handleRange + Min(length - handleRange, handleMaxOvershoot)) : way;
    Place(*_joystickHandleRect, basePosition + handle);
    const Vector2 direction = handle / handleRange;
    _inputDirection = direction.Length() < deadZone ? Vector2{}
                      : direction.Length() > 1      ? direction.Normalized()
                                                    : direction;
}

void VirtualJoystick::EndTouch() {
    _activeFingerId = NoFinger;
    _inputDirection = {};
    Show(false);
}

void VirtualJoystick::Show(bool visible) {
    isVisible = visible && !alwaysHideVisuals;
    for (const Ref<RectTransform>& image : {_joystickBaseRect, _joystickHandleRect})
        if (image) image->Owner().SetActive(isVisible);
}

void JoystickArcRotator::OnFrame() {
    constexpr float Least = 0.01f;
    const Vector2 direction = VirtualJoystick::Instance()->InputDirection();
    if (direction.Length() > Least)
        arcTransform->Owner().SetLocalEuler(
            {0, 0, Atan2(direction.y, direction.x) * RadiansToDegrees + rotationOffset});
}

}  // namespace flumeway
