// Turns the platform's events into reports. Its y grows downwards and counts window points,
// which are larger than pixels on dense screens.
#include "engine/input/Input.h"
#include "engine/input/Screen.h"

#include <SDL2/SDL.h>

namespace engine {
namespace {

Key KeyOf(SDL_Scancode code) {
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return Key(int(Key::A) + code - SDL_SCANCODE_A);
    if (code == SDL_SCANCODE_0) return Key::Digit0;
    if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) return Key(int(Key::Digit1) + code - SDL_SCANCODE_1);
    if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12) return Key(int(Key::F1) + code - SDL_SCANCODE_F1);
    switch (code) {
        case SDL_SCANCODE_LEFT: return Key::LeftArrow;
        case SDL_SCANCODE_RIGHT: return Key::RightArrow;
        case SDL_SCANCODE_UP: return Key::UpArrow;
        case SDL_SCANCODE_DOWN: return Key::DownArrow;
        case SDL_SCANCODE_SPACE: return Key::Space;
        case SDL_SCANCODE_RETURN:
        case SDL_SCANCODE_KP_ENTER: return Key::Enter;
        case SDL_SCANCODE_ESCAPE:
        case SDL_SCANCODE_AC_BACK: return Key::Escape;  // a phone's back key
        case SDL_SCANCODE_TAB: return Key::Tab;
        case SDL_SCANCODE_BACKSPACE: return Key::Backspace;
        case SDL_SCANCODE_DELETE: return Key::Delete;
        case SDL_SCANCODE_HOME: return Key::Home;
        case SDL_SCANCODE_END: return Key::End;
        case SDL_SCANCODE_PAGEUP: return Key::PageUp;
        case SDL_SCANCODE_PAGEDOWN: return Key::PageDown;
        case SDL_SCANCODE_MINUS: return Key::Minus;
        case SDL_SCANCODE_EQUALS: return Key::Equals;
        case SDL_SCANCODE_COMMA: return Key::Comma;
        case SDL_SCANCODE_PERIOD: return Key::Period;
        case SDL_SCANCODE_SLASH: return Key::Slash;
        case SDL_SCANCODE_GRAVE: return Key::Backquote;
        case SDL_SCANCODE_LSHIFT: return Key::LeftShift;
        case SDL_SCANCODE_RSHIFT: return Key::RightShift;
        case SDL_SCANCODE_LCTRL: return Key::LeftControl;
        case SDL_SCANCODE_RCTRL: return Key::RightControl;
        case SDL_SCANCODE_LALT: return Key::LeftAlt;
        case SDL_SCANCODE_RALT: return Key::RightAlt;
        default: return Key::None;
    }
}

Vector2 MousePosition(uint32_t windowId, int x, int y) {
    int width = 0, height = 0;
    if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
    if (width <= 0 || height <= 0) return {float(x), float(Screen::Height() - 1 - y)};
    return {float(x) * float(Screen::Width()) / float(width),
            float(height - 1 - y) * float(Screen::Height()) / float(height)};
}

Vector2 FingerPosition(const SDL_TouchFingerEvent& finger) {  // 0 to 1 across the window
    return {finger.x * float(Screen::Width() - 1), (1 - finger.y) * float(Screen::Height() - 1)};
}

}  // namespace

void Input::ExpectTyping(bool expected) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (expected) SDL_StartTextInput();
    else SDL_StopTextInput();
}

bool Input::ReportPlatformEvent(const void* sdlEvent) {
    const SDL_Event& event = *static_cast<const SDL_Event*>(sdlEvent);
    switch (event.type) {
        case SDL_FINGERDOWN: Press(FingerPosition(event.tfinger), event.tfinger.fingerId); return true;
        case SDL_FINGERMOTION: Move(FingerPosition(event.tfinger), event.tfinger.fingerId); return true;
        case SDL_FINGERUP:
            Move(FingerPosition(event.tfinger), event.tfinger.fingerId);
            Release(event.tfinger.fingerId);
            return true;
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) return true;  // a finger's shadow
            Move(MousePosition(event.motion.windowID, event.motion.x, event.motion.y), 0, PointerKind::Mouse);
            return true;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
                Press(MousePosition(event.button.windowID, event.button.x, event.button.y), 0, PointerKind::Mouse);
            return true;
        case SDL_MOUSEBUTTONUP:
            if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
                Release(0, PointerKind::Mouse);
            return true;
        case SDL_KEYDOWN:
            if (const Key key = KeyOf(event.key.keysym.scancode); key != Key::None) {
                if (key == Key::Backspace) Type("\b");  // repeats while it is held
                if (key == Key::Enter && !event.key.repeat) Type("\n");
                if (!event.key.repeat) PressKey(key);
            }
            return true;
        case SDL_KEYUP:
            if (const Key key = KeyOf(event.key.keysym.scancode); key != Key::None) ReleaseKey(key);
            return true;
        case SDL_TEXTINPUT: Type(event.text.text); return true;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) LoseFocus();
            return false;  // others want it too
        default: return false;
    }
}

}  // namespace engine
