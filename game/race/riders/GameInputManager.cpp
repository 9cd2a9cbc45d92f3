/*
 * Reduces pen, mouse and touch input to one pointer state and one drag per frame. Read first
 * settles which pointer counts, then gives the drag either to ReadPointerDrag or to ReadTouchDrag,
 * which share StartDrag, Drag and ResetTouchDirection. The direction and time of the previous
 * reading are kept, so that physics steps can ask for a value between two frames.
 */
#include "game/race/riders/GameInputManager.h"

#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "game/foundation/ABTestLoader.h"

namespace flumeway {

using namespace engine;

FIELDS(GameInputManager, touchDragRange, touchDragRangeXScreenFraction, touchDeadZone)

namespace {

constexpr int NoFinger = -1, PointerFinger = -99;

const Pointer* Find(PointerKind kind) {
    for (const Pointer& pointer : Input::Pointers())
        if (pointer.kind == kind && pointer.isUsable) return &pointer;
    return nullptr;
}

}  // namespace

void GameInputManager::AutoCreate() { SceneObject::Create("[GameInputManager]").AddComponent<GameInputManager>(); }

Vector2 GameInputManager::PortraitSize() {
    const Vector2 size = Screen::Size();
    return {Min(size.x, size.y), Max(size.x, size.y)};
}

// On a screen 720 pixels wide, 50 pixels count as 75, which is a whole vertical direction at the
// default range.
Vector2 GameInputManager::FingerWay(Vector2 pixels) { return pixels * (1080 / PortraitSize().x); }

// The order decides when several pointers are pressed: a pen first, then the pointer already in
// use, then the current one, then whichever comes first. Keeping the one in use stops a drag from
// jumping between devices.
const Pointer* GameInputManager::PressingPointer() const {
    const Pointer* const active = _activePointer ? Find(*_activePointer) : nullptr;
    for (const Pointer* const pointer : {Find(PointerKind::Pen), active, Input::CurrentPointer()})
        if (pointer && pointer->isPressed) return pointer;
    for (const Pointer& pointer : Input::Pointers())
        if (pointer.isUsable && pointer.isPressed) return &pointer;
    return nullptr;
}

// Whoever else reads early has added itself later, and sees the new values.
void GameInputManager::OnCreate() {
    SingletonMB::OnCreate();
    if (!IsDuplicateInstance()) Loop::Sync().Add(this, &GameInputManager::Read);
}

void GameInputManager::OnStart() {
    if (!IsDuplicateInstance()) StartRoutine(AwaitLoadedGame());
}

Routine GameInputManager::AwaitLoadedGame() {
    while (!ABTestLoader::Registered()) co_await NextFrame();
    // Loading may be over before this routine looks, so the event alone wouldn't do.
    if (ABTestLoader::IsLoadingComplete()) EnableTouches();
    else ABTestLoader::Registered()->OnGameLoaded.Add(this, &GameInputManager::EnableTouches);
}

void GameInputManager::Read() {
    // Has to be saved before the drag code below writes the new direction; StepTouchDirectionY
    // blends between the two.
    previousDirectionY = TouchDirectionY;
    previousTime = std::exchange(now, Time::Now());
    if (const Pointer* const pressing = PressingPointer()) {
        // A change of pointer kind counts as a new press even without a release. The comparison
        // needs the old `_activePointer`, so it stands before the assignment.
        PointerDown = !_previousPressed || _activePointer != pressing->kind;
        PointerUp = false;
        PointerHeld = true;
        _activePointer = pressing->kind;
    } else {
        const Pointer* const current = Input::CurrentPointer();
        if (current && !(_activePointer && Find(*_activePointer))) _activePointer = current->kind;
        PointerDown = PointerHeld = false;
        PointerUp = _previousPressed;
    }
    const Pointer* const active = _activePointer ? Find(*_activePointer) : nullptr;
    if (active) PointerPosition = active->position;
    _previousPressed = PointerHeld;
    if (active && active->kind != PointerKind::Touchscreen) ReadPointerDrag();
    else ReadTouchDrag();
}

void GameInputManager::ReadPointerDrag() {
    if (PointerDown) StartDrag(PointerFinger, PointerPosition);
    else if (PointerHeld && _touchDragging) Drag(PointerPosition);
    else if (PointerUp && _touchDragging) ResetTouchDirection();
}

void GameInputManager::ReadTouchDrag() {
    // The count is also 0 until EnableTouches has run, so no touch drag starts before the game is
    // loaded.
    if (TouchCount() == 0) return;
    if (!_touchDragging) {
        for (const PointerTouch& touch : Input::Touches())
            if (touch.phase == TouchPhase::Began) return StartDrag(touch.fingerIndex, touch.position);
        return;
    }
    for (const PointerTouch& touch : Input::Touches())
        if (touch.fingerIndex == _touchActiveFingerId && !touch.IsOver()) return Drag(touch.position);
    // The finger that began the drag has lifted or is gone. Other fingers don't take over; the
    // next drag needs a touch that begins.
    ResetTouchDirection();
}

void GameInputManager::StartDrag(int finger, Vector2 position) {
    _touchDragging = true;
    _touchActiveFingerId = finger;
    touchStart = position;
    TouchDirectionX = TouchDirectionY = 0;
}

void GameInputManager::Drag(Vector2 position) {
    const Vector2 way = position - touchStart;
    // Sideways the range depends on the screen: at 0.4 and 720 pixels of width, 288 pixels make a
    // whole direction. The lower bound of 1 keeps the divisor from reaching zero.
    TouchDirectionX = Shaped(way.x / Max(touchDragRangeXScreenFraction * PortraitSize().x, 1.0f));
    TouchDirectionY = Shaped(FingerWay(way).y / touchDragRange);
}

// If the direction went from 0.2 to 0.6 in a frame of 0.02 seconds, a step 0.005 seconds after the
// earlier reading gets 0.3. Without time between the readings, the newest value is used.
float GameInputManager::StepTouchDirectionY() const {
    const float frame = float(now - previousTime), passed = float(Time::PhysicsNow() - previousTime);
    return frame > 0 ? Lerp(previousDirectionY, TouchDirectionY, Clamp01(passed / frame)) : TouchDirectionY;
}

// Values past the dead zone aren't rescaled, so the direction starts at 0.1 with the default zone,
// not at 0.
float GameInputManager::Shaped(float value) const { return Abs(value) < touchDeadZone ? 0 : Clamp(value, -1.0f, 1.0f); }

void GameInputManager::ResetTouchDirection() {
    _touchDragging = false;
    _touchActiveFingerId = NoFinger;
    TouchDirectionX = TouchDirectionY = 0;
}

}  // namespace flumeway
