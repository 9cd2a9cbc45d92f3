// Headers of the game point down: a room's header includes its own room and lower ones, and forward-declares the rest.
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

namespace {

// Walks the headers below the relative directory game and fails when one includes a room of a
// higher level than its own. The row in this table is the level, so rooms of one row may include
// each other.
constexpr std::string_view levels[][5] = {
    {"foundation"}, {"race", "sdk"}, {"presentation", "ui", "services"}, {"features", "meta", "modes", "debug"}};

// The room is the second part of the path: the example is cut to race/flow/EventBus.h, then to
// race, which gives level 1.
int LevelOf(std::string_view path) {  // "game/race/flow/EventBus.h"
    const std::string_view below = path.substr(path.find('/') + 1), room = below.substr(0, below.find('/'));
    for (int level = 0; level < int(std::size(levels)); ++level)
        if (std::ranges::count(levels[level], room)) return level;
    return -1;
}

TEST(HeaderGraph, PointsDown) {
    int headers = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("game")) {
        if (file.path().extension() != ".h") continue;
        const std::string path = file.path().generic_string();
        ASSERT_GE(LevelOf(path), 0) << path << " stands in a room that this test doesn't know";
        ++headers;
        std::ifstream text(path);
        for (std::string line; std::getline(text, line);) {
            const std::string_view start = "#include \"game/";
            if (!line.starts_with(start)) continue;
            // Ten characters go, the directive with its space and opening quote, so what is left
            // starts with game/ as LevelOf expects.
            const std::string included = line.substr(10, line.rfind('"') - 10);
            EXPECT_LE(LevelOf(included), LevelOf(path)) << path << " includes " << included;
        }
    }
    // With no headers found the loop would check nothing and still pass.
    EXPECT_GT(headers, 50);
}

}  // namespace
