// Takes <b>, <size=50%>, <color=#FFE14A> and the like out of a text. What is no known mark stays as it stands.
#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/data/Palette.h"
#include "engine/interface/Label.h"
#include "engine/interface/TextLayout.h"

#include <charconv>

namespace engine {
namespace {

char32_t Upper(char32_t c) {
    const auto in = [=](char32_t from, char32_t to) { return c >= from && c <= to; };
    if (in('a', 'z') || in(0xE0, 0xF6) || in(0xF8, 0xFE) || in(0x3B1, 0x3C1) || in(0x3C3, 0x3CB) || in(0x430, 0x44F))
        return c - 32;
    if (c == 0x3C2) return 0x3A3;
    if (c == 0xFF) return 0x178;
    if (in(0x450, 0x45F)) return c - 80;
    if (in(0x3AD, 0x3AF)) return c - 37;
    if (c == 0x3AC) return 0x386;
    if (c == 0x3CC) return 0x38C;
    if (in(0x3CD, 0x3CE)) return c - 63;
    if (c == 0x131) return 'I';
    if ((in(0x139, 0x148) || in(0x179, 0x17E)) && c % 2 == 0) return c - 1;
    if ((in(0x100, 0x137) || in(0x14A, 0x177) || in(0x460, 0x481) || in(0x48A, 0x4BF) || in(0x4D0, 0x52F) ||
         in(0x1E00, 0x1EFF)) &&
        c % 2 == 1)
        return c - 1;
    return c;
}
char32_t Lower(char32_t c) {
    if (c < 0x530 && Upper(c) == c)
        for (const char32_t step : {1u, 32u, 80u, 37u, 63u})
            if (Upper(c + step) == c && c + step != 0x131) return c + step;
    return c;
}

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
    Reader(std::string_view text, LetterCase letterCase) : text(text), letterCase(letterCase) {
        read.dresses.emplace_back();
    }

    DressedText Read(bool markup) {
        for (size_t at = 0; at < text.size();) {
            if (markup && text[at] == '<') {
                const size_t end = text.find('>', at);
                if (end != text.npos && Mark(text.substr(at + 1, end - at - 1), at)) {
                    at = end + 1;
                    continue;
                }
            }
            size_t next = at + 1;
            while (next < text.size() && (static_cast<unsigned char>(text[next]) & 0xC0) == 0x80) ++next;
            for (const char32_t c : Decode(text.substr(at, next - at)))
                if (c != '\r') Put(InCase(c), at);
            at = next;
        }
        return std::move(read);
    }

private:
    char32_t InCase(char32_t c) const {
        return letterCase == LetterCase::Upper ? Upper(c) : letterCase == LetterCase::Lower ? Lower(c) : c;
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

    static bool ReadSize(std::string_view value, TextDress& next) {
        const bool share = value.ends_with('%');
        float number = 0;
        if (std::from_chars(value.data(), value.data() + value.size(), number).ec != std::errc() || number < 0)
            return false;
        if (share) next.sizeShare *= number / 100, next.sizeUnits *= number / 100;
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
    DressedText read;
    TextDress dress;
    std::vector<Open> open;
};

}  // namespace

std::u32string Decode(std::string_view utf8, std::vector<int>* places) {
    std::u32string letters;
    for (size_t at = 0; at < utf8.size();) {
        const auto byte = [&](size_t i) { return i < utf8.size() ? static_cast<unsigned char>(utf8[i]) : 0u; };
        const unsigned first = byte(at);
        const int length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
        char32_t letter = length == 1 ? first : length == 0 ? 0 : first & (0xFFu >> (length + 1));
        bool good = length > 0;
        for (int i = 1; i < length; ++i) {
            good &= (byte(at + size_t(i)) & 0xC0) == 0x80;
            letter = letter << 6 | (byte(at + size_t(i)) & 0x3F);
        }
        good &= letter < 0x110000 && !(letter >= 0xD800 && letter < 0xE000);
        if (places) places->push_back(int(at));
        letters += good ? letter : 0xFFFD;
        at += good ? size_t(length) : 1;
    }
    return letters;
}

DressedText ReadMarkup(std::string_view text, bool markup, LetterCase letterCase) {
    return Reader(text, letterCase).Read(markup);
}

}  // namespace engine
