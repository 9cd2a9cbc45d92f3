// The window and its OpenGL ES 3 context. Where no display exists, an offscreen one takes its place. A run
// that opens no window never touches the graphics device.
#pragma once

#include "engine/core/Maths.h"
#include "engine/picture/Texture.h"

#include <string>

namespace engine {

struct WindowSettings {
    std::string title = "Flumeway";
    int width = 540, height = 960;
    bool offscreen = false;   // pictures without a display
    bool waitForDisplay = true;  // one frame for each refresh
};

class Window {
public:
    static bool Open(const WindowSettings& settings);  // false, with a message: there is no graphics device
    static void Close();
    static bool IsOpen();
    static bool IsMinimised();
    static void* Handle();  // the SDL window, or null
    // Each platform event goes here first: size, focus, minimising, a lost context, the wish to quit.
    static void ReportPlatformEvent(const void* sdlEvent);

    // What the last frame showed. The next picture is taken with SavePicture after the frame is drawn.
    static bool SavePicture(const std::string& path);  // PNG; false, with a message, when it cannot
    static std::vector<Color32> ReadPixels(int& width, int& height);
};

}  // namespace engine
