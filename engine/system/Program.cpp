#include "engine/system/Program.h"

#include "engine/async/Task.h"
#include "engine/core/Log.h"
#include "engine/core/Memory.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/input/Haptics.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/interface/Interface.h"
#include "engine/picture/DebugPages.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/SmoothMotion.h"
#include "engine/sound/Sound.h"
#include "engine/system/CommandLine.h"
#include "engine/system/FrameBeat.h"
#include "engine/system/Script.h"
#include "engine/system/WebRequest.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <random>
#include <thread>

#include <SDL2/SDL.h>

namespace engine {
namespace {

constexpr int64_t FirstMomentWithoutClock = 639'040'752'000'000'000;  // 15 January 2026, noon

ProgramOptions options;
std::string dataOfThisRun;  // removed at the end
bool failed = false;
volatile std::sig_atomic_t toldToEnd = 0;

// Content stands beside the program when it is installed, and beside the build folder in the project.
std::vector<std::string> ContentFolders() {
    if (!options.content.empty()) return {options.content};
    std::error_code ignored;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path();
    std::vector<std::string> found;
    for (std::filesystem::path folder = program; found.empty() && folder.has_relative_path();
         folder = folder.parent_path())
        if (std::filesystem::exists(folder / "content/settings", ignored))
            found = {folder / "content", folder / "build/content"};
    std::erase_if(found, [&](const std::string& folder) { return !std::filesystem::exists(folder, ignored); });
    if (found.empty()) found = {"content"};
    return found;
}

std::string DataFolder() {
    if (!options.data.empty()) return options.data;
    if (!options.HasRealClock()) {
        std::string folder = (std::filesystem::temp_directory_path() / "flumeway-XXXXXX").string();
        if (mkdtemp(folder.data())) dataOfThisRun = folder;
        return folder;
    }
    if (char* const own = SDL_GetPrefPath("", "flumeway")) {
        const std::string folder = own;
        SDL_free(own);
        return folder;
    }
    const std::string problem = SDL_GetError(), folder = std::filesystem::absolute("data");
    Log::Warning("nothing can be kept in the home folder ({0}); progress goes to {1}", problem, folder);
    return folder;
}

void TakePlatformEvents() {
    SDL_Event event;
    while (Window::IsOpen() && SDL_PollEvent(&event)) {
        Window::ReportPlatformEvent(&event);
        if (!options.allowsDebugger || !DebugPages::TakePlatformEvent(&event)) Input::ReportPlatformEvent(&event);
        if (event.type == SDL_APP_WILLENTERBACKGROUND) Preferences::SaveNow();  // the system may end the game there
    }
    if (toldToEnd) Loop::RequestQuit();
}

bool OpenWindow() {
    WindowSettings settings;
    settings.width = options.width;
    settings.height = options.height;
    if (options.isHeadless) {
        Loop::SetHeadless(true);
        Screen::Set(settings.width, settings.height);
        return true;
    }
    const auto canBeSeen = [] {
        if (!options.HasRealClock() || !options.script.empty() || Window::HasDisplay()) return true;
        Log::Error("there is no display to play on; --offscreen with a --script plays unseen");
        return false;
    };
    if (!canBeSeen()) return false;
    settings.fitsDisplay = options.HasRealClock() && !options.hasOwnSize;
    settings.offscreen = options.isOffscreen;
    settings.waitForDisplay = options.HasRealClock();
    settings.onlyWanted = !options.HasRealClock();
    SmoothMotion::SetShown(true);
    return Window::Open(settings) && canBeSeen();  // a display that is named may not answer
}

// Each may rely on those before it. False, after a message: the game cannot run.
constexpr bool (*starts[])() = {
    [] {
        constexpr int MegabytesToTheMenu = 208;  // with what the graphics driver takes
        if (options.HasRealClock()) ExpectMemoryUse(MegabytesToTheMenu);
        FetchMemoryAhead();
        Loop::Ended().Add(&FetchMemoryAhead);
        return true;
    },
    [] {
        if (!options.HasRealClock()) {
            Time::UseManualClock(FirstMomentWithoutClock);
            SetWorkersInline(true);
        }
        if (options.date) Time::SetUtcForTests(*options.date);
        Random::Seed(options.seed ? *options.seed : options.HasRealClock() ? int(std::random_device()()) : 1);
        return true;
    },
    [] { return Preferences::Open(DataFolder()); },
    [] {
        const std::vector<std::string> folders = ContentFolders();
        for (const std::string& folder : folders) Assets::Mount(folder);
        if (!Assets::AddressesBelow("settings").empty()) return true;
        Log::Error("there is no game in {0}", folders.front());
        return false;
    },
    [] {
        Loop::Input().Add(&TakePlatformEvents);
        return true;
    },
    OpenWindow,
    [] {
        Graphics::Start();
        Graphics::WarmUp();
        Interface::Start();
        return true;
    },
    [] {
        if (!options.HasRealClock()) {
            if (!options.sound.empty()) Sound::OpenRecording(options.sound);
            return true;
        }
        Sound::OpenDevice();
        Haptics::OpenDevice();
        Web::SetOnline(true);
        return true;
    },
    [] {
        Script::AddCommonSteps();
        return true;
    },
};

// No frame runs there, as on a phone.
void WaitInBackground() {
    Preferences::SaveNow();
    while (Window::IsMinimised() && !Loop::QuitRequested()) {
        SDL_Delay(50);
        TakePlatformEvents();
    }
}

void RunFrames() {
    using Clock = FrameBeat::Clock;
    FrameBeat beat;
    for (Clock::time_point last = Clock::now(); !Loop::QuitRequested();) {
        if (!options.HasRealClock()) {
            Loop::RunFrame(1.0f / float(options.frameRate.value_or(60)));
            continue;
        }
        const Clock::time_point now = Clock::now();
        Loop::RunFrame(std::chrono::duration<float>(now - std::exchange(last, now)).count());
        if (Window::IsMinimised()) {
            WaitInBackground();
            last = Clock::now();
        }
        if (const int rate = options.frameRate.value_or(Time::TargetFrameRate()))
            std::this_thread::sleep_until(beat.Next(now, Clock::now(), rate, Window::RefreshRate()));
    }
}

int CheckAssets() {
    const std::vector<std::string> problems = Assets::CheckAll();
    if (problems.empty()) std::printf("All assets are sound.\n");
    else std::printf("%zu problems in the assets.\n", problems.size());
    return problems.empty() ? 0 : 1;
}

}  // namespace

const ProgramOptions& Program::Options() { return options; }
void Program::Fail() {
    failed = true;
    Loop::RequestQuit();
}

bool Program::Start(const ProgramOptions& wanted) {
    Loop::Restart();
    options = wanted;
    failed = false;
    for (const auto start : starts) {
        if (start()) continue;
        End();
        return false;
    }
    return true;
}

void Program::End() {
    Loop::Restart();  // tells everybody, and closes the stored values when nobody can change them any more
    Sound::CloseDevice();
    Haptics::CloseDevice();
    Window::Close();
    std::error_code ignored;
    if (!dataOfThisRun.empty()) std::filesystem::remove_all(std::exchange(dataOfThisRun, {}), ignored);
}

int Program::Run(int argc, const char* const* argv, std::function<void()> startGame) {
    ProgramOptions read;
    if (const std::optional<int> code = ReadCommandLine(argc, argv, read)) return *code;
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { toldToEnd = 1; });
    if (!Start(read)) return 1;
    if (options.checksAssets) {
        const int code = CheckAssets();
        End();
        return code;
    }
    try {
        startGame();
        if (!options.script.empty()) Script::Run(options.script);
        RunFrames();
    } catch (...) {
        Log::CurrentException("starting the game");
        failed = true;
    }
    End();
    const bool isLogSound = options.script.empty() || Script::WasLogAsExpected();
    return failed || !isLogSound ? 1 : 0;
}

}  // namespace engine
