// The screen's size and density. The window reports them; runs without a window may set any.
#pragma once

#include "engine/core/Maths.h"

namespace engine {

enum class ScreenOrientation { Automatic, Portrait, LandscapeLeft };

class Screen {
public:
    static int Width();  // pixels, 1 or more
    static int Height();
    static Vector2 Size() { return {float(Width()), float(Height())}; }
    static float DotsPerInch();  // never 0: 160 where the device doesn't tell
    // A length for fingers, given in pixels of a screen with 160 dots an inch. A coarser screen has as many: there a mouse
    // moves by whole pixels.
    static float Pixels(float length);

    // The part that no notch, round corner or gesture bar covers, in pixels from the lower left.
    static Rect SafeArea();
    static void SetSafeArea(Rect area);  // holds until the size changes; the window's start is the whole screen

    // What a phone does when it is turned. Automatic turns to the sides only where that is allowed.
    static void SetOrientation(ScreenOrientation value);
    static void AllowLandscape(bool allowed);  // not allowed at the start
    static bool AllowsLandscape();

    static void Set(int width, int height, float dotsPerInch = 0);
    static void ReadFrom(void* sdlWindow);  // after opening the window and whenever its size changes
};

}  // namespace engine
