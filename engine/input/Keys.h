// The keys that the game can ask about, named after what is printed on them.
#pragma once

#include <cstdint>

namespace engine {

enum class Key : uint8_t {
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    LeftArrow, RightArrow, UpArrow, DownArrow,
    Space, Enter, Escape, Tab, Backspace, Delete, Home, End, PageUp, PageDown,
    Minus, Equals, Comma, Period, Slash, Backquote,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt,
    Count
};

}  // namespace engine
