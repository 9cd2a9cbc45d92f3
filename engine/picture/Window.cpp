#include "engine/picture/Window.h"

#include "engine/core/Log.h"
#include "engine/input/Screen.h"
#include "engine/picture/Device.h"
#include "engine/picture/DrawingCost.h"
#include "engine/picture/DrawingTally.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Loop.h"

#include <SDL2/SDL.h>

#include <GLES3/gl3.h>

#include <fstream>

namespace engine {
namespace {

// The window outlives restarts of the game.
struct Opened {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    WindowSettings settings;
    int x = SDL_WINDOWPOS_CENTERED, y = SDL_WINDOWPOS_CENTERED;
    bool minimised = false;
    std::vector<std::function<void(std::vector<Color32>, int, int)>> readers;
};
Opened the;

bool MakeContext() {
    the.context = SDL_GL_CreateContext(the.window);
    if (!the.context) return false;
    SDL_GL_SetSwapInterval(the.settings.waitForDisplay ? 1 : 0);
    Device::Begin();
    return true;
}

// Many a laptop shows less than 960 rows. Where the size is somebody's own, at least the title bar is in sight.
void PlaceOnDisplay() {
    constexpr int TitleBar = 40;
    SDL_Rect free;  // nothing, where a panel on another display counts as if it covered this one
    const bool isFree = SDL_GetDisplayUsableBounds(0, &free) == 0 && !SDL_RectEmpty(&free);
    if (!isFree && SDL_GetDisplayBounds(0, &free) != 0) return;
    int &width = the.settings.width, &height = the.settings.height;
    const int rows = free.h - TitleBar;
    if (the.settings.fitsDisplay && height > rows) {
        width = width * rows / height;
        height = rows;
    }
    the.x = free.x + (free.w - width) / 2;
    the.y = free.y + std::max(0, (rows - height) / 2);
}

bool MakeWindow() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    for (const SDL_GLattr part : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_ALPHA_SIZE})
        SDL_GL_SetAttribute(part, 8);
    const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the press that brings the window to the front counts
    the.window =
        SDL_CreateWindow(the.settings.title.c_str(), the.x, the.y, the.settings.width, the.settings.height, flags);
    if (the.window && MakeContext()) return true;
    if (the.window) SDL_DestroyWindow(the.window);
    the.window = nullptr;
    return false;
}

void EndContext() {
    Device::End();
    if (the.context) SDL_GL_DeleteContext(the.context);
    the.context = nullptr;
}

}  // namespace

bool Window::HasDisplay() {
    if (const char* const chosen = SDL_getenv("SDL_VIDEODRIVER"); chosen && *chosen) return true;
    if (const char* const opened = SDL_GetCurrentVideoDriver()) return std::string_view(opened) != "offscreen";
    return SDL_getenv("DISPLAY") || SDL_getenv("WAYLAND_DISPLAY") || SDL_getenv("ANDROID_ROOT");
}

bool Window::Open(const WindowSettings& settings) {
    if (IsOpen()) return true;
    the.settings = settings;
    if (settings.offscreen || !HasDisplay())  // also where the environment names another driver for all programs
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        Log::Error("no window can be opened: {0}", SDL_GetError());
        return false;
    }
    if (HasDisplay()) PlaceOnDisplay();
    if (!MakeWindow()) {
        Log::Error("there is no OpenGL ES 3 device: {0}", SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return false;
    }
    Screen::ReadFrom(the.window);
    Log::Info("drawing with {0} ({1})", Device::Name(), Device::Api());
    return true;
}

void Window::Close() {
    if (!IsOpen()) return;
    EndContext();
    SDL_DestroyWindow(the.window);
    the = {};
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::IsOpen() { return the.window != nullptr; }
bool Window::IsMinimised() { return the.minimised; }
int Window::RefreshRate() {
    SDL_DisplayMode mode{};
    const int display = the.window ? SDL_GetWindowDisplayIndex(the.window) : -1;
    return display >= 0 && SDL_GetCurrentDisplayMode(display, &mode) == 0 ? mode.refresh_rate : 0;
}
bool Window::CanDraw() {
    return Device::Context() && !the.minimised &&
           (!the.settings.onlyWanted || IsPictureWanted() || DrawingCost::IsWanted() || DrawingTally::IsRunning());
}

void Window::Resize(int width, int height) {
    if (!IsOpen()) return Screen::Set(width, height);
    the.settings.width = width;
    the.settings.height = height;
    if (std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen")
        return SDL_SetWindowSize(the.window, width, height);
    EndContext();  // an offscreen window's surface keeps its size
    SDL_DestroyWindow(the.window);
    if (!MakeWindow()) return Log::Error("the window cannot be opened again: {0}", SDL_GetError());
    Screen::ReadFrom(the.window);
}

void* Window::Handle() { return the.window; }

static void SetMinimised(bool isMinimised) {
    if (std::exchange(the.minimised, isMinimised) != isMinimised) Loop::NotifyPause(isMinimised);
}

void Window::ReportPlatformEvent(const void* sdlEvent) {
    const SDL_Event& event = *static_cast<const SDL_Event*>(sdlEvent);
    switch (event.type) {
        case SDL_QUIT: Loop::RequestQuit(); break;
        case SDL_RENDER_DEVICE_RESET:  // the platform has made a new context already
            Log::Warning("the graphics context was lost; all is sent to the new one");
            Device::Begin();
            break;
        case SDL_APP_WILLENTERBACKGROUND: SetMinimised(true); break;
        case SDL_APP_DIDENTERFOREGROUND: SetMinimised(false); break;
        case SDL_WINDOWEVENT:
            switch (event.window.event) {
                case SDL_WINDOWEVENT_SIZE_CHANGED: Screen::ReadFrom(the.window); break;
                case SDL_WINDOWEVENT_MINIMIZED: SetMinimised(true); break;
                case SDL_WINDOWEVENT_RESTORED:
                case SDL_WINDOWEVENT_MAXIMIZED:
                case SDL_WINDOWEVENT_SHOWN: SetMinimised(false); break;
                case SDL_WINDOWEVENT_FOCUS_GAINED: Loop::NotifyFocus(true); break;
                case SDL_WINDOWEVENT_FOCUS_LOST: Loop::NotifyFocus(false); break;
                default: break;
            }
            break;
        default: break;
    }
}

bool Window::IsPictureWanted() { return !the.readers.empty(); }

void Window::SavePicture(std::string path) {
    ReadPicture([path = std::move(path)](const std::vector<Color32>& pixels, int width, int height) {
        const std::vector<uint8_t> file = EncodePng(pixels, width, height);
        std::ofstream out(path, std::ios::binary);
        out.write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
        if (file.empty() || !out.flush()) Log::Error("the picture '{0}' cannot be saved", path);
    });
}

void Window::ReadPicture(std::function<void(std::vector<Color32>, int, int)> then) {
    if (!IsOpen()) return Log::Error("there is no window to take a picture of");
    the.readers.push_back(std::move(then));
}

void Window::Present() {
    if (!IsOpen()) return;
    if (!the.readers.empty()) {
        const int width = Screen::Width(), height = Screen::Height();
        std::vector<Color32> pixels(size_t(width) * size_t(height));
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        for (Color32& pixel : pixels) pixel.a = 255;
        for (const auto& reader : std::exchange(the.readers, {})) reader(pixels, width, height);
    }
    SDL_GL_SwapWindow(the.window);
}

void Window::LoseContext() {
    if (!IsOpen()) return;
    EndContext();
    if (!MakeContext()) Log::Error("there is no new graphics context: {0}", SDL_GetError());
}

}  // namespace engine
