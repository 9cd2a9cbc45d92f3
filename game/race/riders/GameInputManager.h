// The one place where the game reads pointers and touches. Once a frame, before its physics steps, it tells what the
// pressing pointer does, and turns a drag into two directions.
#pragma once

#include "engine/input/Input.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class GameInputManager : public SingletonMB<GameInputManager> {
    COMPONENT_TYPE(GameInputManager, SingletonMB<GameInputManager>)

public:
    float touchDragRange = 75;                   // up or down for a whole direction, as a finger's way
    float touchDragRangeXScreenFraction = 0.4f;  // of the screen's width, to the sides
    float touchDeadZone = 0.1f;                  // shorter drags count as none

    bool PointerDown = false, PointerHeld = false, PointerUp = false;  // in this frame
    engine::Vector2 PointerPosition;                                   // pixels; y grows upwards
    float TouchDirectionX = 0, TouchDirectionY = 0;                    // -1 to 1
    float StepTouchDirectionY() const;  // where the finger was at the time of the running physics step
    bool IsTouchActive() const { return _touchDragging; }
    void ResetTouchDirection();

    int TouchCount() const { return touchesAreOn ? int(engine::Input::Touches().size()) : 0; }
    static const engine::PointerTouch& GetActiveTouch(int index) { return engine::Input::Touches()[size_t(index)]; }
    static bool GetKey(engine::Key key) { return engine::Input::IsKeyHeld(key); }
    static bool GetKeyDown(engine::Key key) { return engine::Input::IsKeyDown(key); }
    static bool GetKeyUp(engine::Key key) { return engine::Input::IsKeyUp(key); }
    static engine::Vector2 PortraitSize();  // of the screen, in pixels
    // The way of a finger, from pixels of this screen to those of one 1080 wide: the same on every phone.
    static engine::Vector2 FingerWay(engine::Vector2 pixels);

    static void AutoCreate();  // once, before the first scene

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void Read();
    engine::Routine AwaitLoadedGame();
    void EnableTouches() { touchesAreOn = true; }
    const engine::Pointer* PressingPointer() const;
    void ReadPointerDrag();
    void ReadTouchDrag();
    void StartDrag(int finger, engine::Vector2 position);
    void Drag(engine::Vector2 position);
    float Shaped(float value) const;

    std::optional<engine::PointerKind> _activePointer;
    bool _previousPressed = false;
    bool touchesAreOn = false;
    bool _touchDragging = false;
    int _touchActiveFingerId = -1;  // -1: none, -99: a pointer that is no touchscreen
    engine::Vector2 touchStart;
    float previousDirectionY = 0;      // of the frame before
    double previousTime = 0, now = 0;  // of that reading and of the last one
};

}  // namespace flumeway
