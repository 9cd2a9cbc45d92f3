#include "engine/picture/Graphics.h"

#include "engine/core/Static.h"

#include <array>

namespace engine {
namespace {

struct Level {
    std::string_view name;
    int antiAliasing;
    float detail;
};
constexpr std::array<Level, 3> levels{{{"Low", 0, 0.5f}, {"Medium", 2, 0.8f}, {"High", 4, 1}}};

struct Choice {
    int level = int(levels.size()) - 1;
    int antiAliasing = levels.back().antiAliasing;
};
Static<Choice> choice;

}  // namespace

int Quality::Count() { return int(levels.size()); }
int Quality::Level() { return choice->level; }
void Quality::SetLevel(int level) {
    choice->level = Clamp(level, 0, Count() - 1);
    choice->antiAliasing = levels[size_t(choice->level)].antiAliasing;
}
std::string_view Quality::NameOf(int level) { return level >= 0 && level < Count() ? levels[size_t(level)].name : ""; }
float Quality::Detail() { return levels[size_t(choice->level)].detail; }
int Quality::AntiAliasing() { return choice->antiAliasing; }

}  // namespace engine
