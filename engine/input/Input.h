// Pointers, touches and keys, as they stand for the whole of a frame. Positions are in pixels and
// grow upwards. Every press is seen: what would hide another event of the same frame waits for the
// next one, so a quick tap begins in one frame and ends in the following, and a touch is first seen where it began.
#pragma once

#include "engine/core/Maths.h"
#include "engine/input/Keys.h"

#include <span>
#include <string_view>

namespace engine {

enum class PointerKind : uint8_t { Pen, Mouse, Touchscreen };

struct Pointer {
    PointerKind kind = PointerKind::Mouse;
    bool isUsable = false;   // from its first use on
    bool isPressed = false;  // a button or a finger is down
    Vector2 position;        // of the first finger for a touchscreen
};

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended, Cancelled };

struct PointerTouch {
    int fingerIndex = 0;  // the lowest that was free at the press: a mouse alone is finger 0
    TouchPhase phase = TouchPhase::Began;
    Vector2 position;
    Vector2 delta;  // since the last frame
    PointerKind pointer = PointerKind::Touchscreen;

    bool IsOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
};

class Input {
public:
    static std::span<const Pointer> Pointers();      // in device order: pen, mouse, touchscreen
    static const Pointer* CurrentPointer();          // the usable one that was used last, or null
    static std::span<const PointerTouch> Touches();  // a pressed mouse or pen is a touch too; ended ones stay one frame

    static bool IsKeyHeld(Key key);
    static bool IsKeyDown(Key key);  // pressed in this frame
    static bool IsKeyUp(Key key);    // released in this frame
    // What was typed in this frame, for text fields: UTF-8, with '\b' and '\n'.
    static std::string_view TypedText();
    static void ExpectTyping(bool expected);  // shows and hides a phone's keyboard

    // The loop does it at the beginning of each frame, after Loop::Input. A second call would hide what just began.
    static void Sample();

    // Devices and scripts report here; it shows at the next Sample. `contact` tells fingers apart.
    static bool ReportPlatformEvent(const void* sdlEvent);  // false: not one of ours
    static void Press(Vector2 position, int64_t contact = 0, PointerKind pointer = PointerKind::Touchscreen);
    static void Move(Vector2 position, int64_t contact = 0, PointerKind pointer = PointerKind::Touchscreen);
    static void Release(int64_t contact = 0, PointerKind pointer = PointerKind::Touchscreen);
    static void Cancel(int64_t contact = 0, PointerKind pointer = PointerKind::Touchscreen);
    static void PressKey(Key key);
    static void ReleaseKey(Key key);
    static void Type(std::string_view text);
    static void LoseFocus();  // cancels every touch and releases every key
};

}  // namespace engine
