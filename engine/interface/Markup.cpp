// Takes <b>, <size=50%>, <color=#FFE14A> and the like out of a text. What is no known mark stays as it stands.
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/core/Utf8.h"
#include "engine/data/Assets.h"
#include "engine/data/Palette.h"
#include "engine/interface/Label.h"
#include "engine/interface/TextLayout.h"

#include <charconv>

#include <unicode/uchar.h>

namespace engine {
namespace {

struct NamedColor {
    std::string_view name;
    uint32_t rgb;
};
constexpr NamedColor namedColors[] = {
    {"black", 0x000000},  {"blue", 0x0000FF},   {"cyan", 0x00FFFF}, {"green", 0x008000}, {"grey", 0x808080},
    {"orange", 0xFF8000}, {"purple", 0xA020F0}, {"red", 0xFF0000},  {"white", 0xFFFFFF}, {"yellow", 0xFFFF00}};

bool ReadHex(std::string_view text, uint32_t& value) {
    return std::from_chars(text.data(), text.data() + text.size(), value, 16).ptr == text.data() + text.size();
}
bool ReadColor(std::string_view text, Color32& color) {
    if (const std::optional<Color> known = Palette::Parse(text)) {
        color = *known;
        return true;
    }
    for (const NamedColor& named : namedColors)
        if (named.name == text) return color = Color::Hex(named.rgb), true;
    return false;
}

class Reader {
public:
    Reader(std::string_view text, LetterCase letterCase, DressedText& into)
        : text(text), letterCase(letterCase), read(into) {
        read.letters.clear();
        read.places.clear();
        read.dressOf.clear();
        read.links.clear();
        read.sprites.clear();
        read.dresses.assign(1, {});
    }

    void Read(bool markup) {
        for (size_t at = 0; at < text.size();) {
            if (markup && text[at] == '<') {
                const size_t end = text.find('>', at);
                if (end != text.npos && Mark(text.substr(at + 1, end - at - 1), at)) {
                    at = end + 1;
                    continue;
                }
            }
            const size_t start = at;
            const char32_t letter = Utf8::Next(text, at);
            if (letter != '\r') Put(InCase(letter), start);
        }
    }

private:
    char32_t InCase(char32_t c) const {
        if (letterCase == LetterCase::AsWritten) return c;
        return char32_t(letterCase == LetterCase::Upper ? u_toupper(UChar32(c)) : u_tolower(UChar32(c)));
    }
    void Put(char32_t letter, size_t at) {
        if (!(read.dresses.back() == dress)) read.dresses.push_back(dress);
        read.letters += letter;
        read.places.push_back(int(at));
        read.dressOf.push_back(int(read.dresses.size()) - 1);
    }

    bool Mark(std::string_view mark, size_t at) {
        const bool closes = mark.starts_with('/');
        if (closes) mark.remove_prefix(1);
        const size_t equals = mark.find('=');
        const std::string_view name = mark.substr(0, equals);
        std::string_view value = equals == mark.npos ? "" : mark.substr(equals + 1);
        if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
        if (name == "br" && !closes) return Put('\n', at), true;
        if (name == "sprite" && !closes) return PutSprite(value, at);
        if (closes) return Close(name);
        TextDress next = dress;
        if (name == "b") next.bold = true;
        else if (name == "i") next.italic = true;
        else if (name == "u") next.underline = true;
        else if (name == "size") {
            if (!ReadSize(value, next)) return false;
        } else if (name == "color") {
            if (!ReadColor(value, next.color)) return false;
            next.hasColor = true;
        } else if (name == "alpha") {
            uint32_t alpha = 255;
            if (!value.starts_with('#') || !ReadHex(value.substr(1), alpha)) return false;
            next.alpha = uint8_t(Min(alpha, 255u));
        } else if (name == "link") {
            next.link = int(read.links.size());
            read.links.emplace_back(value);
        } else {
            return false;
        }
        open.push_back({std::string(name), dress});
        dress = next;
        return true;
    }

    // Percents are those of the label's own size, whatever stands around the mark: 100 leads back to it.
    static bool ReadSize(std::string_view value, TextDress& next) {
        float number = 0;
        if (FromChars(value.data(), value.data() + value.size(), number).ec != std::errc() || number < 0) return false;
        if (value.ends_with('%')) next.sizeShare = number / 100, next.sizeUnits = 0;
        else next.sizeUnits = number;
        return true;
    }

    // Ends the innermost mark of that name; those opened within it go on.
    bool Close(std::string_view name) {
        for (size_t i = open.size(); i-- > 0;) {
            if (open[i].name != name) continue;
            const TextDress before = open[i].before;
            const auto restore = [&](TextDress& one) {
                if (name == "b") one.bold = before.bold;
                else if (name == "i") one.italic = before.italic;
                else if (name == "u") one.underline = before.underline;
                else if (name == "size") one.sizeShare = before.sizeShare, one.sizeUnits = before.sizeUnits;
                else if (name == "color") one.color = before.color, one.hasColor = before.hasColor;
                else if (name == "alpha") one.alpha = before.alpha;
                else one.link = before.link;
            };
            restore(dress);
            for (size_t later = i + 1; later < open.size(); ++later) restore(open[later].before);
            open.erase(open.begin() + ptrdiff_t(i));
            return true;
        }
        return false;
    }

    bool PutSprite(std::string_view name, size_t at) {
        const std::string address = "ui/icons/" + std::string(name);
        if (name.empty() || !Assets::Exists(address)) return false;
        read.sprites.push_back(Assets::Get<Sprite>(address));
        if (read.sprites.front() && read.sprites.back() &&
            read.sprites.front()->texture != read.sprites.back()->texture)
            Log::Error("The icon '{0}' stands on another sheet than the first one in its text", name);
        Put(0xFFFC, at);
        return true;
    }

    struct Open {
        std::string name;
        TextDress before;
    };
    std::string_view text;
    LetterCase letterCase;
    DressedText& read;
    TextDress dress;
    std::vector<Open> open;
};

}  // namespace

void ReadMarkup(std::string_view text, bool markup, LetterCase letterCase, DressedText& into) {
    Reader(text, letterCase, into).Read(markup);
}

}  // namespace engine
