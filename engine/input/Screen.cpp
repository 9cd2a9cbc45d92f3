#include "engine/input/Screen.h"

#include "engine/core/Static.h"

#include <SDL2/SDL.h>

namespace engine {
namespace {

constexpr float PlainDotsPerInch = 160;

struct Extent {
    int width = 540, height = 960;
    float dotsPerInch = PlainDotsPerInch;
    Rect safeArea;  // without a size: everything
};
Static<Extent> extent;

struct Turning {
    ScreenOrientation orientation = ScreenOrientation::Automatic;
    bool allowsLandscape = false;

    void Tell() const {
        const char* const sides = orientation == ScreenOrientation::LandscapeLeft ? "LandscapeLeft"
                                  : orientation == ScreenOrientation::Automatic && allowsLandscape
                                      ? "Portrait LandscapeLeft LandscapeRight"
                                      : "Portrait";
        SDL_SetHint(SDL_HINT_ORIENTATIONS, sides);
    }
};
Static<Turning> turning;

}  // namespace

int Screen::Width() { return extent->width; }
int Screen::Height() { return extent->height; }
float Screen::DotsPerInch() { return extent->dotsPerInch; }
float Screen::Pixels(float length) { return length * Max(1.0f, DotsPerInch() / PlainDotsPerInch); }

Rect Screen::SafeArea() {
    return extent->safeArea.width > 0 ? extent->safeArea : Rect{0, 0, float(Width()), float(Height())};
}
void Screen::SetSafeArea(Rect area) {
    const float x = Clamp(area.x, 0.0f, float(Width())), y = Clamp(area.y, 0.0f, float(Height()));
    extent->safeArea = {x, y, Clamp(area.width, 0.0f, float(Width()) - x),
                        Clamp(area.height, 0.0f, float(Height()) - y)};
}

void Screen::SetOrientation(ScreenOrientation value) {
    turning->orientation = value;
    turning->Tell();
}
void Screen::AllowLandscape(bool allowed) {
    turning->allowsLandscape = allowed;
    turning->Tell();
}
bool Screen::AllowsLandscape() { return turning->allowsLandscape; }

void Screen::Set(int width, int height, float dotsPerInch) {
    const bool isKnown = dotsPerInch > 1 && dotsPerInch < 10000;  // also refuses what is no number
    const Rect kept = width == Width() && height == Height() ? extent->safeArea : Rect();
    extent = Extent{Max(width, 1), Max(height, 1), isKnown ? dotsPerInch : PlainDotsPerInch, kept};
}

void Screen::ReadFrom(void* sdlWindow) {
    SDL_Window* window = static_cast<SDL_Window*>(sdlWindow);
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    float dotsPerInch = 0;
    const int display = SDL_GetWindowDisplayIndex(window);
    if (display < 0 || SDL_GetDisplayDPI(display, &dotsPerInch, nullptr, nullptr) != 0) dotsPerInch = 0;
    Set(width, height, dotsPerInch);
}

}  // namespace engine
