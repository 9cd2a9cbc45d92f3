// The window and its OpenGL ES 3 context. Where no display exists, an offscreen one takes its place. A run
// that opens no window never touches the graphics device.
#pragma once

#include "engine/core/Maths.h"
#include "engine/picture/Texture.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

struct WindowSettings {
    std::string title = "Flumeway";
    int width = 540, height = 960;
    bool fitsDisplay = false;    // smaller, in its shape, where the display shows less
    bool offscreen = false;      // pictures without a display
    bool waitForDisplay = true;  // one frame for each refresh
    bool onlyWanted = false;     // draws no frame but those that somebody reads or saves
};

class Window {
public:
    static bool HasDisplay();                          // or a driver that somebody chose; else nobody sees the window
    static bool Open(const WindowSettings& settings);  // false, with a message: there is no graphics device
    static void Close();
    static bool IsOpen();
    static bool IsMinimised();
    static int RefreshRate();  // pictures a second that its display shows; 0: nobody knows
    static bool CanDraw();     // there is a graphics device, and somebody could see it
    static void Resize(int width, int height);
    static void* Handle();  // the SDL window, or null
    // Each platform event goes here first: size, focus, minimising, a lost context, the wish to quit.
    static void ReportPlatformEvent(const void* sdlEvent);

    static bool IsPictureWanted();              // of the frame that is drawn next
    static void SavePicture(std::string path);  // of the next frame that is drawn, as PNG
    // The next frame that is drawn, once it is: rows from the bottom.
    static void ReadPicture(std::function<void(std::vector<Color32> pixels, int width, int height)> then);

    static void Present();      // shows what was drawn; the picture stage calls it
    static void LoseContext();  // for tests: as if the device had been taken away
};

}  // namespace engine
