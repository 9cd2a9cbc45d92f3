// Inside the interface: from a text to letters at their places. Shaping (which letters, how wide) happens once
// for each text; breaking it into lines is cheap and is repeated for each size and width.
#pragma once

#include "engine/interface/Font.h"
#include "engine/interface/FontFace.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/Sprite.h"

#include <string>
#include <vector>

namespace engine {

struct TextDress {        // what markup says about a stretch of text
    float sizeShare = 1;  // of the label's size
    float sizeUnits = 0;  // instead, where it is not 0
    Color32 color;
    bool hasColor = false, bold = false, italic = false, underline = false;
    uint8_t alpha = 255;
    int link = -1;
    bool operator==(const TextDress&) const = default;
};

// Plain text with its dresses, after markup was taken out.
struct DressedText {
    std::u32string letters;
    std::vector<int> places;   // of each letter, in bytes of the original text
    std::vector<int> dressOf;  // of each letter
    std::vector<TextDress> dresses;
    std::vector<std::string> links;
    std::vector<Ref<Sprite>> sprites;  // a letter 0xFFFC stands for the next one
};
enum class LetterCase;
void ReadMarkup(std::string_view text, bool markup, LetterCase letterCase, DressedText& into);

struct ShapedGlyph {
    const FontFace* face = nullptr;  // null: a sprite, or nothing
    uint32_t glyph = 0;
    int letter = 0;  // index in DressedText::letters
    int sprite = -1;
    float advance = 0;  // em, as the next three
    Vector2 offset;
    Rect ink;
    float scale = 1;    // of its font
    uint8_t level = 0;  // odd: from right to left
    bool isSpace = false, endsLine = false, mayBreakBefore = false, startsCluster = true;
};

class ShapedText {
public:
    void Shape(const DressedText& text, const Font& font, bool rightToLeft);
    const std::vector<ShapedGlyph>& Glyphs() const { return glyphs; }  // in the order of reading
    float capHeight = 0.7f, lineHeight = 1.25f;

private:
    std::vector<ShapedGlyph> glyphs;
};

struct PlacedGlyph {
    int glyph = 0;  // in the shaped text
    int line = 0;
    float x = 0, size = 0;  // pen and letter size, units
};
struct TextLine {
    float width = 0, baseline = 0;  // baseline: from the middle of the whole text, upwards
    int first = 0, count = 0;
};
struct LaidOutText {
    std::vector<PlacedGlyph> glyphs;  // in the order of drawing, from left to right
    std::vector<TextLine> lines;
    Vector2 size;
    bool wasCut = false, splitAWord = false;
};
struct TextRoom {
    float size = 42, width = 1e9f, height = 1e9f;
    float letterSpacing = 0, lineSpacing = 0;  // em
    bool cuts = false;                         // leaves out lines that don't fit
};
void LayOut(const ShapedText& text, const DressedText& dressed, const TextRoom& room, LaidOutText& into);

}  // namespace engine
