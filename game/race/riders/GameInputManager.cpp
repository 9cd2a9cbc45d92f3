#include "game/race/riders/GameInputManager.h"

#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"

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

const Pointer* GameInputManager::PressingPointer() const {
    const Pointer* const active = activePointer ? Find(*activePointer) : nullptr;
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

void GameInputManager::Read() {
    previousDirectionY = TouchDirectionY;
    previousTime = std::exchange(now, Time::Now());
    if (const Pointer* const pressing = PressingPointer()) {
        PointerDown = !previousPressed || activePointer != pressing->kind;
        PointerUp = false;
        PointerHeld = true;
        activePointer = pressing->kind;
    } else {
        const Pointer* const current = Input::CurrentPointer();
        if (current && !(activePointer && Find(*activePointer))) activePointer = current->kind;
        PointerDown = PointerHeld = false;
        PointerUp = previousPressed;
    }
    const Pointer* const active = activePointer ? Find(*activePointer) : nullptr;
    if (active) PointerPosition = active->position;
    previousPressed = PointerHeld;
    if (active && active->kind != PointerKind::Touchscreen) ReadPointerDrag();
    else ReadTouchDrag();
}

void GameInputManager::ReadPointerDrag() {
    if (PointerDown) StartDrag(PointerFinger, PointerPosition);
    else if (PointerHeld && touchDragging) Drag(PointerPosition);
    else if (PointerUp && touchDragging) ResetTouchDirection();
}

void GameInputManager::ReadTouchDrag() {
    if (TouchCount() == 0) return;
    if (!touchDragging) {
        for (const PointerTouch& touch : Input::Touches())
            if (touch.phase == TouchPhase::Began) return StartDrag(touch.fingerIndex, touch.position);
        return;
    }
    for (const PointerTouch& touch : Input::Touches())
        if (touch.fingerIndex == touchActiveFingerId && touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Cancelled)
            return Drag(touch.position);
    ResetTouchDirection();
}

void GameInputManager::StartDrag(int finger, Vector2 position) {
    touchDragging = true;
    touchActiveFingerId = finger;
    touchStart = position;
    TouchDirectionX = TouchDirectionY = 0;
}

void GameInputManager::Drag(Vector2 position) {
    const Vector2 way = position - touchStart;
    TouchDirectionX = Shaped(way.x / Max(touchDragRangeXScreenFraction * PortraitSize().x, 1.0f));
    TouchDirectionY = Shaped(way.y / touchDragRange);
}

float GameInputManager::StepTouchDirectionY() const {
    const float frame = float(now - previousTime), passed = float(Time::PhysicsNow() - previousTime);
    return frame > 0 ? Lerp(previousDirectionY, TouchDirectionY, Clamp01(passed / frame)) : TouchDirectionY;
}

float GameInputManager::Shaped(float value) const { return Abs(value) < touchDeadZone ? 0 : Clamp(value, -1.0f, 1.0f); }

void GameInputManager::ResetTouchDirection() {
    touchDragging = false;
    touchActiveFingerId = NoFinger;
    TouchDirectionX = TouchDirectionY = 0;
}

}  // namespace flumeway
