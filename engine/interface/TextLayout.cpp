/*
 * Turns dressed text into glyphs at their places, in two stages. ShapedText::Shape splits the
 * letters into runs, has HarfBuzz shape each run that has a face, and keeps the glyphs in reading
 * order, measured in em. LayOut breaks these glyphs into lines for one size and width, puts
 * right-to-left stretches into drawing order and sets the baselines. It needs the same DressedText
 * that was shaped, since glyphs refer to it by the index of their letter. Several helpers answer
 * from static buffers, so two threads must not shape at once.
 */
#include "engine/interface/TextLayout.h"

#include <fribidi.h>
#include <hb.h>
#include <unicode/ubrk.h>

#include <algorithm>

namespace engine {
namespace {

constexpr char32_t spriteLetter = 0xFFFC;

// These letters never join a neighbour: each becomes a run, and later a glyph, of its own.
bool HasNoFace(char32_t letter) { return letter == '\n' || letter == spriteLetter; }

bool IsIn(char32_t c, char32_t from, char32_t to) { return c >= from && c <= to; }
bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x200B || c == 0x3000 || IsIn(c, 0x2000, 0x200A); }
bool IsKana(char32_t c) { return IsIn(c, 0x3001, 0x30FF); }  // with their punctuation
bool IsKorean(char32_t c) { return IsIn(c, 0xAC00, 0xD7A3); }

// For each letter, whether a line may begin with it. Korean words, signs of numbers and icons stay whole with what
// touches them, and Japanese words with their endings. The next call writes over the answer.
const std::vector<bool>& LineStarts(std::u32string_view letters) {
    UErrorCode status = U_ZERO_ERROR;
    static UBreakIterator* const usual = ubrk_open(UBRK_LINE, "", nullptr, 0, &status);
    static UBreakIterator* const japanese = ubrk_open(UBRK_LINE, "ja@lw=phrase", nullptr, 0, &status);
    UBreakIterator* const breaks = Font::Language() == "JA" ? japanese : usual;
    static std::u16string units;  // one a letter: those beyond 16 bits are nearly all signs that break as Chinese does
    static std::vector<bool> starts;
    units.clear();
    // One unit for each letter keeps ICU's positions equal to letter indices. Icons, plus signs
    // and Korean letters pose as a Latin x, so "+5" isn't parted and a Korean word breaks at its
    // spaces.
    for (const char32_t c : letters)
        units += c == spriteLetter || c == '+' || IsKorean(c) ? u'x' : c > 0xFFFF ? u'一' : char16_t(c);
    // One more than there are letters, because ICU reports the end of the text as a boundary too.
    starts.assign(letters.size() + 1, false);
    ubrk_setText(breaks, units.data(), int(units.size()), &status);
    for (int at = ubrk_next(breaks); at != UBRK_DONE; at = ubrk_next(breaks)) starts[size_t(at)] = true;
    return starts;
}

using Faces = std::vector<std::pair<const FontFace*, float>>;  // each with its scale

// The neighbours of a font's chain, in the order in which they are asked.
void CollectFaces(const Font& font, Faces& into, int depth = 0) {
    if (const FontFace* const face = FontFace::Find(font.family, font.bold)) into.emplace_back(face, font.scale);
    // Ends the walk where fallbacks name each other in a circle. The walk goes deep first: a
    // fallback's own fallbacks are asked before its next sibling.
    if (depth > 4) return;
    for (const Ref<Font>& fallback : font.fallbacks)
        if (fallback) CollectFaces(*fallback, into, depth + 1);
}

// The face for a word: the first that has all of it, so that a font with a few letters of a script doesn't mix in.
struct FaceChoice {
    const FontFace* face = nullptr;
    float scale = 1;
};
FaceChoice FaceFor(std::u32string_view word, const Faces& faces) {
    // The word must not be empty, as its first letter is looked at. The font's chain is asked
    // first, then whatever face is found for the first letter. An empty answer to a word of
    // several letters tells RunsOf to ask again letter by letter.
    const auto hasAll = [&](const FontFace& face) {
        return std::ranges::all_of(word, [&](char32_t c) { return face.Has(c); });
    };
    // Japanese mixes its scripts within a word: kana come only from a face that has kanji too.
    for (const auto& [face, scale] : faces)
        if (hasAll(*face) && (!IsKana(word[0]) || face->Has(U'語'))) return {face, scale};
    FontFace* const other = FontFace::FindFor(word[0]);
    if (other && hasAll(*other)) return {other, 1};
    if (word.size() > 1) return {};  // each letter by itself
    // A single letter that no face has still gets the chain's first face, so that it takes part in
    // shaping. Only an empty chain leaves it without one.
    return faces.empty() ? FaceChoice() : FaceChoice{faces[0].first, faces[0].second};
}

// Letters from first up to, but without, end, which are shaped together. The face is null for a
// line break, an icon, or a letter when there is no font at all.
struct Run {
    int first, end;
    const FontFace* face;
    float scale;
    uint8_t level;
    hb_script_t script;
};

// Of each letter; odd: from right to left. The next call writes over the answer.
const std::vector<FriBidiLevel>& DirectionLevels(const DressedText& text, bool rightToLeft) {
    static std::vector<FriBidiCharType> types;
    static std::vector<FriBidiBracketType> brackets;
    static std::vector<FriBidiLevel> levels;
    const int count = int(text.letters.size());
    types.assign(size_t(count), 0);
    brackets.assign(size_t(count), 0);
    levels.assign(size_t(count), 0);
    const auto* const letters = reinterpret_cast<const FriBidiChar*>(text.letters.data());
    fribidi_get_bidi_types(letters, count, types.data());
    fribidi_get_bracket_types(letters, count, types.data(), brackets.data());
    // The bidirectional rules count a plus as part of a number only between two digits. As a
    // terminator it goes with the digits that it touches, and so keeps its place before them.
    for (int i = 0; i + 1 < count; ++i)  // "+5%" stays as it is in Hebrew
        if (letters[i] == '+' && letters[i + 1] >= '0' && letters[i + 1] <= '9') types[size_t(i)] = FRIBIDI_TYPE_ET;
    // A line break belongs to the paragraph that it ends: "ab\ncd" gives the letters 0 to 3 and 3
    // to 5, ends not included.
    for (int start = 0, end = 0; start < count; start = end) {  // each paragraph finds its own
        while (end < count && letters[end++] != '\n') {}
        // Set anew for each paragraph, since the call below writes the direction that it found
        // into it. With WLTR the first strong letter decides, and a paragraph without one reads
        // from left to right. If the call fails, the paragraph gets level 0 throughout.
        FriBidiParType direction = rightToLeft ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_WLTR;
        if (fribidi_get_par_embedding_levels_ex(&types[size_t(start)], &brackets[size_t(start)], end - start,
                                                &direction, &levels[size_t(start)]) == 0)
            std::fill(levels.begin() + start, levels.begin() + end, FriBidiLevel(0));
    }
    return levels;
}

// Stretches of one face, direction, script and dress. The next call writes over the answer.
const std::vector<Run>& RunsOf(const DressedText& text, const Faces& faces, const std::vector<FriBidiLevel>& levels) {
    static std::vector<Run> runs;
    const int count = int(text.letters.size());
    runs.clear();
    hb_unicode_funcs_t* const unicode = hb_unicode_funcs_get_default();
    // The choice for the word that reaches up to wordEnd, kept so that its further letters needn't
    // search again. Its face is null where no face has the whole word.
    FaceChoice word;
    int wordEnd = 0;
    for (int i = 0; i < count; ++i) {
        const char32_t c = text.letters[size_t(i)];
        const uint8_t level = uint8_t(levels[size_t(i)]);
        hb_script_t script = hb_unicode_script(unicode, c);
        // Spaces, digits and punctuation belong to no script, and combining marks inherit theirs.
        // They stay with the face before them if it has them, so that "ab, cd" can remain one run.
        const bool isNeutral =
            script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED || script == HB_SCRIPT_UNKNOWN;
        Run* const last = runs.empty() ? nullptr : &runs.back();
        const FontFace* face = nullptr;
        float scale = 1;
        if (HasNoFace(c)) {
        } else if (isNeutral && last && last->face && last->face->Has(c)) {
            face = last->face;
            scale = last->scale;
        } else {
            if (i >= wordEnd) {
                // A word ends where the script changes, so a space ends a Latin word, but marks
                // that inherit their script stay in it.
                for (wordEnd = i + 1; wordEnd < count; ++wordEnd) {
                    const char32_t letter = text.letters[size_t(wordEnd)];
                    const hb_script_t next = hb_unicode_script(unicode, letter);
                    if (HasNoFace(letter) || (next != script && next != HB_SCRIPT_INHERITED)) break;
                }
                word = FaceFor(std::u32string_view(text.letters).substr(size_t(i), size_t(wordEnd - i)), faces);
            }
            const FaceChoice choice =
                word.face ? word : FaceFor(std::u32string_view(text.letters).substr(size_t(i), 1), faces);
            face = choice.face;
            scale = choice.scale;
        }
        // There is a last run only after the first letter, so the index i - 1 is not reached at 0.
        // A null face joins nothing.
        const bool joins = last && last->face == face && face && last->level == level &&
                           text.dressOf[size_t(i)] == text.dressOf[size_t(i) - 1] &&
                           (isNeutral || last->script == script || last->script == HB_SCRIPT_COMMON);
        if (joins) {
            last->end = i + 1;
            // A run that began with neutral letters takes the script of the first letter that has
            // one: in "(ab" the bracket is shaped as Latin with the rest.
            if (!isNeutral) last->script = script;
        } else {
            runs.push_back({i, i + 1, face, scale, level, isNeutral ? HB_SCRIPT_COMMON : script});
        }
    }
    return runs;
}

// Adds the glyphs of a run that has a face, in the order of reading.
void ShapeRun(const DressedText& text, const Run& run, std::vector<ShapedGlyph>& glyphs) {
    static hb_buffer_t* const buffer = hb_buffer_create();
    const int count = int(text.letters.size());
    hb_buffer_reset(buffer);
    // HarfBuzz gets the whole text and the range of the run. It then sees the letters on both
    // sides, which matters for scripts whose letters join, and its clusters are indices into the
    // whole text.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.letters.data()), count, unsigned(run.first),
                        run.end - run.first);
    hb_buffer_set_direction(buffer, run.level & 1 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, run.script);
    if (!Font::Language().empty())
        hb_buffer_set_language(buffer, hb_language_from_string(Font::Language().c_str(), -1));
    // Fills in only what is still unset, which is the language where the font names none.
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(run.face->Shaper(), buffer, nullptr, 0);
    unsigned made = 0;
    const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &made);
    const hb_glyph_position_t* const positions = hb_buffer_get_glyph_positions(buffer, &made);
    int unitsPerEm = 1000;
    hb_font_get_scale(run.face->Shaper(), &unitsPerEm, &unitsPerEm);
    // Brings shaper units to em and applies the font's scale: an advance of 600 with 1000 units to
    // the em and a scale of 1.1 becomes 0.66.
    const float em = run.scale / float(unitsPerEm);
    const size_t start = glyphs.size();
    for (unsigned i = 0; i < made; ++i) {
        ShapedGlyph glyph;
        glyph.face = run.face;
        glyph.glyph = infos[i].codepoint;
        glyph.letter = int(infos[i].cluster);
        glyph.advance = float(positions[i].x_advance) * em;
        glyph.offset = {float(positions[i].x_offset) * em, float(positions[i].y_offset) * em};
        const Rect ink = run.face->InkOf(glyph.glyph);
        glyph.ink = {ink.x * run.scale, ink.y * run.scale, ink.width * run.scale, ink.height * run.scale};
        glyph.scale = run.scale;
        glyph.level = run.level;
        glyph.isSpace = IsSpace(text.letters[size_t(glyph.letter)]);
        glyphs.push_back(glyph);
    }
    // HarfBuzz hands out right-to-left glyphs as they are drawn, from left to right. Lines are
    // broken in reading order, so they are turned round here, and Reorder turns them back within
    // each line.
    if (run.level & 1) std::reverse(glyphs.begin() + ptrdiff_t(start), glyphs.end());
}

}  // namespace

void ShapedText::Shape(const DressedText& text, const Font& font, bool rightToLeft) {
    static Faces faces;  // such lists keep their room from text to text: counters bring new ones all the time
    glyphs.clear();
    faces.clear();
    CollectFaces(font, faces);
    lineHeight = font.lineHeight;
    capHeight = faces.empty() ? 0.7f : faces[0].first->capHeight * faces[0].second;
    if (text.letters.empty()) return;

    const std::vector<bool>& lineStarts = LineStarts(text.letters);
    // Runs come in the order of the text and each icon is a run of its own, so counting them gives
    // the index of the sprite.
    int sprites = 0;
    for (const Run& run : RunsOf(text, faces, DirectionLevels(text, rightToLeft))) {
        const char32_t first = text.letters[size_t(run.first)];
        if (!run.face) {
            ShapedGlyph glyph;
            glyph.letter = run.first;
            glyph.level = run.level;
            glyph.endsLine = first == '\n';
            if (first == spriteLetter) {
                glyph.sprite = sprites++;
                glyph.advance = 1.1f;
                // A square of one em with 0.05 on either side, centred on the height of capitals:
                // at a capital height of 0.7 it reaches from -0.15 to 0.85.
                glyph.ink = {0.05f, capHeight * 0.5f - 0.5f, 1, 1};
            } else if (first != '\n') {  // no font at all: keep its room
                glyph.advance = 0.6f;
            }
            glyph.mayBreakBefore = lineStarts[size_t(run.first)];
            glyphs.push_back(glyph);
            continue;
        }
        const size_t start = glyphs.size();
        ShapeRun(text, run, glyphs);
        for (size_t i = start; i < glyphs.size(); ++i) {
            ShapedGlyph& glyph = glyphs[i];
            // One letter can give several glyphs that share a cluster. Only the first of them may
            // begin a line or take letter spacing, so that a letter and its marks stay together.
            glyph.startsCluster = i == start || glyphs[i - 1].letter != glyph.letter;
            glyph.mayBreakBefore = glyph.startsCluster && lineStarts[size_t(glyph.letter)];
        }
    }
}

namespace {

float SizeOf(const DressedText& dressed, const ShapedGlyph& glyph, float size) {
    const TextDress& dress = dressed.dresses[size_t(dressed.dressOf[size_t(glyph.letter)])];
    return dress.sizeUnits > 0 ? dress.sizeUnits : size * dress.sizeShare;
}

// Within a line: each stretch that reads from right to left is turned round, the innermost first.
void Reorder(std::vector<PlacedGlyph>& line, size_t first, const std::vector<ShapedGlyph>& glyphs) {
    int highest = 0;
    for (size_t i = first; i < line.size(); ++i) highest = Max(highest, int(glyphs[size_t(line[i].glyph)].level));
    // Take A b 1 2 in reading order with levels 0 1 2 2. Level 2 turns it into A b 2 1, then level
    // 1 into A 1 2 b, so the number inside the right-to-left stretch still reads from left to
    // right.
    for (int level = highest; level > 0; --level) {
        for (size_t i = first; i < line.size();) {
            if (glyphs[size_t(line[i].glyph)].level < level) {
                ++i;
                continue;
            }
            size_t end = i;
            while (end < line.size() && glyphs[size_t(line[end].glyph)].level >= level) ++end;
            std::reverse(line.begin() + ptrdiff_t(i), line.begin() + ptrdiff_t(end));
            i = end;
        }
    }
}

// Puts one line below the other.
class Typesetter {
public:
    Typesetter(const ShapedText& text, const DressedText& dressed, const TextRoom& room, LaidOutText& into)
        : text(text), glyphs(text.Glyphs()), count(int(glyphs.size())), dressed(dressed), room(room), into(into) {}

    // Each round moves on by at least one glyph, or the loop would not end: a line takes one
    // however narrow the room is, and an empty line is passed by its line break. A break at the
    // very end of the text opens no further line.
    void AddLines() {
        for (int start = 0; start < count;) {
            const int end = EndOfLine(start);
            if (!AddLine(start, end)) return;
            start = StartAfter(end);
        }
    }
    float Height() const { return height; }

private:
    float Size(int i) const { return SizeOf(dressed, glyphs[size_t(i)], room.size); }
    float Advance(int i) const {
        const ShapedGlyph& glyph = glyphs[size_t(i)];
        return (glyph.advance + (glyph.startsCluster ? room.letterSpacing : 0)) * Size(i);
    }

    int EndOfLine(int start) {
        int breakAt = -1, i = start;
        float width = 0;
        for (; i < count && !glyphs[size_t(i)].endsLine; ++i) {
            const ShapedGlyph& glyph = glyphs[size_t(i)];
            // The latest chance to break. With room for 8 letters of width 1, "hello world" is too
            // wide at the r, and the line ends at index 6, before the w.
            if (glyph.mayBreakBefore && i > start) breakAt = i;
            width += Advance(i);
            // Spaces may hang over the edge, as AddLine drops them at the end. The first glyph is
            // taken however wide it is.
            if (glyph.isSpace || width <= room.width + Tolerance || i == start) continue;
            return breakAt >= 0 ? breakAt : SplitWord(start, i);
        }
        return i;
    }
    int SplitWord(int start, int end) {  // that is wider than the line
        // Goes back to the start of a cluster so that no letter is cut from its marks, but leaves
        // at least one glyph on the line.
        into.splitAWord = true;
        while (end > start + 1 && !glyphs[size_t(end)].startsCluster) --end;
        return end;
    }
    int StartAfter(int end) const {
        // Spaces after a line break stay as an indent; after a break for want of room they are
        // skipped.
        if (end < count && glyphs[size_t(end)].endsLine) return end + 1;
        while (end < count && glyphs[size_t(end)].isSpace) ++end;
        return end;
    }

    bool AddLine(int start, int end) {  // false where there is no room for it
        float tallest = 0, width = 0;
        for (int i = start; i < end; ++i) tallest = Max(tallest, Size(i));
        // An empty line has no glyph to measure and takes the label's size.
        if (tallest == 0) tallest = room.size;
        const float lineHeight = tallest * (text.lineHeight + room.lineSpacing);
        // The first line is kept even where the room is too low for it. Once a line is left out,
        // AddLines stops, so the flag stays set.
        into.wasCut = room.cuts && !into.lines.empty() && height + lineHeight > room.height + Tolerance;
        if (into.wasCut) return false;

        while (end > start && glyphs[size_t(end) - 1].isSpace) --end;  // spaces at the end take no room
        const size_t first = into.glyphs.size();
        for (int i = start; i < end; ++i) into.glyphs.push_back({i, int(into.lines.size()), 0, Size(i)});
        Reorder(into.glyphs, first, glyphs);
        // The pen moves only after reordering, because x grows in the order of drawing.
        for (size_t i = first; i < into.glyphs.size(); ++i) {
            into.glyphs[i].x = width;
            width += Advance(into.glyphs[i].glyph);
        }
        if (room.letterSpacing != 0 && end > start) width -= room.letterSpacing * tallest;
        // The baseline holds the middle of the line for now, measured downwards from the top of
        // the text. LayOut corrects it when the whole height is known.
        into.lines.push_back({width, -height - lineHeight * 0.5f, int(first), int(into.glyphs.size() - first)});
        into.size.x = Max(into.size.x, width);
        height += lineHeight;
        return true;
    }

    // Slack in units, so that rounding doesn't break a text whose room is just as wide as the text
    // itself.
    static constexpr float Tolerance = 0.01f;
    const ShapedText& text;
    // Must stay declared before count, which is initialized from it.
    const std::vector<ShapedGlyph>& glyphs;
    const int count;
    const DressedText& dressed;
    const TextRoom& room;
    LaidOutText& into;
    float height = 0;
};

}  // namespace

void LayOut(const ShapedText& text, const DressedText& dressed, const TextRoom& room, LaidOutText& into) {
    into.glyphs.clear();
    into.lines.clear();
    into.size = {};
    into.wasCut = into.splitAWord = false;
    Typesetter typesetter(text, dressed, room, into);
    typesetter.AddLines();
    into.size.y = typesetter.Height();
    // Centres the text on its capitals. One line of size 40 with line height 1.25 is 50 high: its
    // middle moves from -25 to 0, and half a capital height of 0.7 puts the baseline at -14.
    for (TextLine& line : into.lines) line.baseline += into.size.y * 0.5f - text.capHeight * room.size * 0.5f;
}

}  // namespace engine
