#include "engine/input/Screen.h"

#include "engine/core/Static.h"

#include <SDL2/SDL.h>

namespace engine {
namespace {

struct Extent {
    int width = 540, height = 960;
    float dotsPerInch = 160;
};
Static<Extent> extent;

}  // namespace

int Screen::Width() { return extent->width; }
int Screen::Height() { return extent->height; }
float Screen::DotsPerInch() { return extent->dotsPerInch; }

void Screen::Set(int width, int height, float dotsPerInch) {
    const bool isKnown = dotsPerInch > 1 && dotsPerInch < 10000;  // also refuses what is no number
    extent = Extent{Max(width, 1), Max(height, 1), isKnown ? dotsPerInch : 160.0f};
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
