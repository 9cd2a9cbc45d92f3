// What stands around the frames: the options, the order in which everything starts and ends, and the main loop.
//
//     flumeway                    a window, sound, the real clock
//     flumeway --headless         none of them: frames last 1/60 s and follow each other as fast as they can
//     flumeway --offscreen        the same, but it draws, for pictures; needs no display
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace engine {

struct ProgramOptions {
    bool isHeadless = false;
    bool isOffscreen = false;
    bool checksAssets = false;      // reports what is wrong with the content and ends
    bool allowsDebugger = false;    // the game's own, with its cheats
    int width = 540, height = 960;  // of the window, or of what is drawn without one
    bool hasOwnSize = false;        // somebody asked for it, so it stays on each display
    std::optional<int> seed;        // of the engine's source of chance
    std::optional<int> frameRate;   // frames a second; otherwise 60 without a real clock, and the game's wish with one
    std::optional<int64_t> date;    // UTC ticks at the start
    std::string profile = "live";   // of the remote configuration
    std::string data;    // folder of stored values; empty: the player's own, or a new one for each run without a window
    std::string script;  // see Script.h
    std::string pictures = "pictures";  // folder for what a script saves
    std::string sound;                  // a WAV file for what a run without a window would sound like
    std::string link;                   // that started the game; see DeepLinks.h
    std::string content;                // empty: found beside the program

    bool HasRealClock() const { return !isHeadless && !isOffscreen; }
};

class Program {
public:
    // All that `main` does; gives the exit code. `startGame` runs once everything of the engine is there.
    static int Run(int argc, const char* const* argv, std::function<void()> startGame);
    static const ProgramOptions& Options();

    // The two halves of Run, for tests that play: between them, call Loop::RunFrames.
    static bool Start(const ProgramOptions& options);  // false, with a message, when the game cannot run
    static void End();                                 // quit notifications, then the last save

    static void Fail();  // the run ends after this frame, and the exit code tells
};

}  // namespace engine
