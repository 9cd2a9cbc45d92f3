#include "engine/system/CommandLine.h"

#include "engine/core/DateTime.h"

#include <algorithm>
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <span>

namespace engine {
namespace {

constexpr const char* usage =
    "flumeway [options]\n"
    "  --headless        no window, no sound, and a clock that runs as fast as it can\n"
    "  --offscreen       the same, but it draws, for pictures\n"
    "  --size W H        of the window or the picture, in pixels (540 960)\n"
    "  --seed N          the same chances each time\n"
    "  --frame-rate N    frames a second (60 without a window)\n"
    "  --date DATE       the moment at which the run begins: 2026-11-30T23:59:00Z\n"
    "  --content DIR     content from this folder alone\n"
    "  --profile NAME    remote configuration: a file in content/config (live)\n"
    "  --data DIR        where progress is kept (~/.local/share/flumeway; without a window nowhere)\n"
    "  --script FILE     plays the steps in this file; with -, those typed in, one a line\n"
    "  --pictures DIR    where the script's pictures go (pictures)\n"
    "  --sound FILE      records the sound of a run without a window: a WAV file\n"
    "  --link URL        as if the game were started by this link: flumeway://slingshot\n"
    "  --debugger        shows the button that opens the debugger and its cheats\n"
    "  --check-assets    says what is wrong with the content\n";

struct Refusal {
    std::string reason;
    bool showsUsage = false;
};
Refusal Unknown(const std::string& name) { return {name + " is no option, or lacks its value", true}; }

int WholeNumber(const std::string& text, long least, long most, const char* reason) {
    char* end = nullptr;
    const long number = std::strtol(text.c_str(), &end, 10);
    if (text.empty() || *end || number < least || number > most) throw Refusal{reason};
    return int(number);
}

int64_t Moment(const std::string& text) {
    const std::optional<DateTime> moment = DateTime::Parse(text);
    if (!moment) throw Refusal{"--date needs one like 2026-11-30T23:59:00Z"};
    return moment->ToUtc().ticks;
}

ProgramOptions Read(std::span<const char* const> words) {
    ProgramOptions read;
    const std::map<std::string_view, bool*> switches{{"--headless", &read.isHeadless},
                                                     {"--offscreen", &read.isOffscreen},
                                                     {"--debugger", &read.allowsDebugger},
                                                     {"--check-assets", &read.checksAssets}};
    const std::map<std::string_view, std::string*> texts{{"--profile", &read.profile}, {"--data", &read.data},
                                                         {"--script", &read.script},   {"--pictures", &read.pictures},
                                                         {"--sound", &read.sound},     {"--content", &read.content},
                                                         {"--link", &read.link}};
    for (size_t at = 0; at < words.size(); ++at) {
        const std::string name = words[at];
        const auto value = [&]() -> std::string {
            if (++at == words.size()) throw Unknown(name);
            return words[at];
        };
        const auto pixels = [&] {
            const int wanted = std::atoi(value().c_str());
            return wanted > 0 ? wanted : throw Unknown(name);
        };
        if (const auto found = switches.find(name); found != switches.end()) *found->second = true;
        else if (const auto text = texts.find(name); text != texts.end()) *text->second = value();
        else if (name == "--seed") read.seed = WholeNumber(value(), LONG_MIN, LONG_MAX, "--seed needs a whole number");
        else if (name == "--frame-rate")
            read.frameRate = WholeNumber(value(), 1, 1000, "--frame-rate needs a whole number from 1 to 1000");
        else if (name == "--date") read.date = Moment(value());
        else if (name == "--size") {
            read.width = pixels();
            read.height = pixels();
            read.hasOwnSize = true;
        } else throw Unknown(name);
    }
    read.isHeadless |= read.checksAssets;
    return read;
}

}  // namespace

std::optional<int> ReadCommandLine(int argc, const char* const* argv, ProgramOptions& options) {
    const std::span<const char* const> words(argv + 1, argv + argc);
    if (std::ranges::count(words, std::string_view("--help"))) {
        std::fputs(usage, stdout);
        return 0;
    }
    try {
        options = Read(words);
        return std::nullopt;
    } catch (const Refusal& refusal) {
        std::fprintf(stderr, "%s\n%s", refusal.reason.c_str(), refusal.showsUsage ? usage : "");
        return 2;
    }
}

}  // namespace engine
