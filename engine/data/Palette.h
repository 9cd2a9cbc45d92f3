// Colours by name, from content/settings/palette.json: {"ink": "#241C5E"}. Wherever data wants a colour it may say
// "ink", or "ink/0.5" with another alpha; texts may say <color=ink>.
#pragma once

#include "engine/core/Maths.h"

#include <optional>
#include <string_view>

namespace engine {

struct Palette {
    static void Read(std::string_view text, std::string_view path);  // when the content is mounted
    static std::optional<Color> Parse(std::string_view text);        // a name, "#RRGGBB" or "#RRGGBBAA"
};

}  // namespace engine
