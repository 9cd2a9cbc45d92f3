/*
 * Turns a wanted sideways movement into press, move and release of one touch. The first call of a
 * drag just presses, later ones move, and one that would enter the margin releases; press and
 * release return 0, so a caller must add up the results and not its wishes.
 */
#include "game/debug/player/Finger.h"

#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "game/race/riders/GameInputManager.h"

#include <utility>

namespace flumeway {

using namespace engine;

Vector2 Finger::PixelsAt(float x) const {
    constexpr float Height = 0.36f;  // of the screen: above the buttons of a race
    const Vector2 screen = Screen::Size();
    const float width = GameInputManager::PortraitSize().x;
    return {screen.x / 2 + (x - 0.5f) * width, screen.y * Height - depth * width};
}

float Finger::Drag(float way, float seconds) {
    constexpr float Margin = 0.03f;
    if (!std::exchange(isDown, true)) {
        across = 0.5f;
        depth = 0;
        Input::Press(PixelsAt(across));
        return 0;
    }
    // A frame of 0.02 s moves at most 0.05 widths, whatever was asked.
    const float to = across + Clamp(way, -TopSpeed * seconds, TopSpeed * seconds);
    if (to < Margin || to > 1 - Margin) {
        Lift();
        return 0;
    }
    depth += Clamp(wantedDepth - depth, -TopSpeed * seconds, TopSpeed * seconds);
    Input::Move(PixelsAt(to));
    return to - std::exchange(across, to);
}

void Finger::Lift() {
    if (std::exchange(isDown, false)) Input::Release();
}

}  // namespace flumeway
