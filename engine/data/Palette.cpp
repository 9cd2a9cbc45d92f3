#include "engine/data/Palette.h"

#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/core/Static.h"
#include "engine/data/Json.h"

#include <charconv>
#include <map>

namespace engine {
namespace {

Static<std::map<std::string, Color, std::less<>>> paletteColors;

std::optional<Color> ColorOfDigits(std::string_view digits) {
    uint32_t bits = 0;
    const char* const end = digits.data() + digits.size();
    if ((digits.size() != 6 && digits.size() != 8) || std::from_chars(digits.data(), end, bits, 16).ptr != end)
        return {};
    return digits.size() == 6 ? Color::Hex(bits) : Color::Hex(bits >> 8, float(bits & 255) / 255.0f);
}

}  // namespace

void Palette::Read(std::string_view text, std::string_view path) {
    try {
        const Json colors = Json::Parse(text);
        for (size_t i = 0; i < colors.Keys().size(); ++i) {
            if (const std::optional<Color> color = Parse(colors[i].AsText()))
                (*paletteColors)[colors.Keys()[i]] = *color;
            else Log::Error("{0}:{1}: expected a colour", path, colors[i].Line());
        }
    } catch (const JsonError& error) { Log::Error("{0}:{1}: {2}", path, error.line, error.what()); }
}

std::optional<Color> Palette::Parse(std::string_view text) {
    if (text.starts_with('#')) return ColorOfDigits(text.substr(1));
    const size_t slash = text.find('/');
    const auto found = paletteColors->find(text.substr(0, slash));
    if (found == paletteColors->end()) return {};
    if (slash == text.npos) return found->second;
    float alpha = 1;
    const char* const end = text.data() + text.size();
    const auto [stop, problem] = FromChars(text.data() + slash + 1, end, alpha);
    if (stop != end || problem != std::errc()) return {};
    return found->second.WithAlpha(alpha);
}

}  // namespace engine
