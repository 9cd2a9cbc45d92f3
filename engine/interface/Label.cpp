/*
 * Turns a string into placed letters and then into a mesh, in stages whose results are kept in
 * Built. Shaped() reads the markup and shapes the letters without regard to size. LaidOut() breaks
 * them into lines for the current rectangle, finds an automatic size, shortens overlong text and
 * computes corners, from which BuildMesh() draws. Setters clear the flags of the stages they
 * affect and mark mesh and layout, so the work waits until a result is asked for. Listeners hear
 * of new characters from BuildMesh(), not from the queries.
 */
#include "engine/interface/Label.h"

#include "engine/core/Static.h"
#include "engine/interface/GlyphAtlas.h"
#include "engine/interface/LetterMesh.h"
#include "engine/interface/TextLayout.h"

#include <charconv>

namespace engine {

FIELDS(Label, text, font, style, fontSize, autoSize, minSize, maxSize, alignment, wrap, overflow, markup, rightToLeft,
       letterCase, lineSpacing, letterSpacing)

struct Label::Built {
    DressedText dressed;
    ShapedText shaped;
    bool isShaped = false;
    LaidOutText laidOut;
    Vector2 laidOutIn;  // the rectangle's size
    // isAnnounced starts as true because there is nothing to announce until LaidOut() has filled
    // the characters.
    bool isLaidOut = false, isAnnounced = true;
    std::vector<TextCharacter> characters;
    int generation = 0;  // of the atlas, when the mesh was made
};

Event<Label&>& Label::TextChanged() {
    static Static<Event<Label&>> changed;
    return *changed;
}

// What decides over letters and lines.
template <class T, class Value>
void Label::Set(T& field, Value value, bool shape) {
    // An equal value leaves mesh and layout unmarked, so setting the same text again costs a
    // comparison.
    if (field == value) return;
    field = std::move(value);
    if (built) {
        built->isLaidOut = false;
        // Shaping does not depend on size, width or alignment; setters of those pass false and
        // keep the shaped glyphs.
        if (shape) built->isShaped = false;
    }
    MarkMeshDirty();
    Layout::Mark(Owner());
}

void Label::SetText(std::string value) { Set(text, std::move(value), true); }
void Label::CopyText(std::string_view value) { Set(text, value, true); }
void Label::SetFont(Ref<Font> value) { Set(font, value, true); }
void Label::SetMarkup(bool value) { Set(markup, value, true); }
void Label::SetRightToLeft(bool value) { Set(rightToLeft, value, true); }
void Label::SetCase(LetterCase value) { Set(letterCase, value, true); }
void Label::SetFontSize(float value) { Set(fontSize, value, false); }
void Label::SetAutoSize(bool value) { Set(autoSize, value, false); }
void Label::SetAutoSizeRange(float min, float max) {
    Set(minSize, min, false);
    Set(maxSize, max, false);
}
void Label::SetAlignment(Alignment value) { Set(alignment, value, false); }
void Label::SetWrap(bool value) { Set(wrap, value, false); }
void Label::SetOverflow(TextOverflow value) { Set(overflow, value, false); }
void Label::SetStyle(Ref<TextStyle> value) {
    // A style changes neither shaping nor measured size, so the mesh is marked but the layout is
    // not.
    if (style == value) return;
    style = value;
    MarkMeshDirty();
}

void Label::SetText(std::string_view pattern, std::initializer_list<float> numbers) {
    std::string written;
    for (size_t at = 0; at < pattern.size(); ++at) {
        const size_t end = pattern[at] == '{' ? pattern.find('}', at) : pattern.npos;
        // A brace that is never closed is copied as written, like any other character.
        if (end == pattern.npos) {
            written += pattern[at];
            continue;
        }
        const std::string_view place = pattern.substr(at + 1, end - at - 1);
        // Stays 0 when the place begins with no digit, so "{}" takes the first number.
        size_t index = 0;
        int decimals = -1;
        const char* const stop = std::from_chars(place.data(), place.data() + place.size(), index).ptr;
        if (stop < place.data() + place.size() && *stop == ':')
            std::from_chars(stop + 1, place.data() + place.size(), decimals);
        // With "{0:2}" the index is 0 and decimals is 2, which gives the format "{0:F2}". An index
        // beyond the numbers writes nothing, and more than 9 decimals count as 9.
        if (index < numbers.size()) {
            const float number = numbers.begin()[index];
            written += decimals < 0 ? ToText(number) : Format("{0:F" + std::to_string(Min(decimals, 9)) + "}", number);
        }
        // The loop's own step then moves past the closing brace.
        at = end;
    }
    SetText(std::move(written));
}

void Label::OnFieldsRead() {
    // Reading fields bypasses Set(), so nothing that was built from the old values can be kept.
    built.reset();
    MarkMeshDirty();
    Layout::Mark(Owner());
}

Label::Built& Label::Shaped() const {
    if (!built) built = std::make_shared<Built>();
    if (!built->isShaped) {
        built->isShaped = true;
        // New glyphs make the old lines useless, since placed glyphs refer to shaped ones by
        // index.
        built->isLaidOut = false;
        ReadMarkup(text, markup, letterCase, built->dressed);
        built->shaped.Shape(built->dressed, font ? *font : *Font::Default(), rightToLeft);
    }
    return *built;
}

TextRoom Label::RoomFor(float size, float width) const {
    TextRoom room;
    room.size = size;
    if (wrap) room.width = width;
    room.letterSpacing = letterSpacing;
    room.lineSpacing = lineSpacing;
    return room;
}

Vector2 Label::PreferredSize(float width) const {
    Built& b = Shaped();
    // Measuring goes into a buffer of its own, so the lines that are being drawn stay untouched.
    // All labels share it, hence the size is returned by value.
    static LaidOutText measured;  // keeps its room
    // With automatic sizing fontSize is itself a result of the rectangle. Measuring at maxSize
    // keeps the wish independent of the last size found.
    LayOut(b.shaped, b.dressed, RoomFor(autoSize ? maxSize : fontSize, width), measured);
    return measured.size;
}
LayoutSize Label::Measure(Axis axis) const {
    if (axis == Axis::Horizontal) return {0, PreferredSize().x, -1};
    // Needs the width to be settled already. The small addition keeps rounding from wrapping a
    // text whose rectangle is exactly as wide as the text.
    return {0, PreferredSize(GetRect().width + 0.01f).y, -1};
}

// Halves the range between a size that is accepted and one that does not fit, until they are at
// most 0.25 apart. From 18 to 72 that takes eight halvings. minSize itself is not tested: it is
// the result when nothing larger fits.
void Label::FindSize(Built& b, Vector2 room) {
    const auto fits = [&](float size) {
        LayOut(b.shaped, b.dressed, RoomFor(size, room.x), b.laidOut);
        // A size that breaks a word apart is refused even if the lines would fit.
        return !b.laidOut.splitAWord && b.laidOut.size.x <= room.x + 0.01f && b.laidOut.size.y <= room.y + 0.01f;
    };
    float small = minSize, large = Max(minSize, maxSize);
    if (fits(large)) small = large;
    while (large - small > 0.25f) {
        const float middle = (small + large) * 0.5f;
        (fits(middle) ? small : large) = middle;
    }
    // Written directly, not through Set(), which would mark mesh and layout again in the middle of
    // building. b.laidOut may hold a failed try at this point, so LaidOut() lays out once more.
    fontSize = small;
}

// Shortens the text letter by letter until it fits with three dots behind it.
void Label::Shorten(Built& b, const TextRoom& room) {
    // Each try cuts from this untouched copy, because b.dressed.letters already ends in the dots
    // of the try before.
    DressedText whole = b.dressed;
    // Starts behind the last letter that was placed; letters that were cut off need no try.
    int kept = 0;
    for (const PlacedGlyph& glyph : b.laidOut.glyphs)
        kept = Max(kept, b.shaped.Glyphs()[size_t(glyph.glyph)].letter + 1);
    for (; kept > 0; --kept) {
        b.dressed.letters = whole.letters.substr(0, size_t(kept)) + U'…';
        b.dressed.dressOf.resize(size_t(kept));
        // The dots take the dress and the byte place of the last kept letter, so both lists again
        // have one entry for each letter. With five letters kept, the dots are letter 5 and repeat
        // the entries of letter 4. This needs kept > 0, or back() would have nothing to return.
        b.dressed.dressOf.push_back(b.dressed.dressOf.back());
        b.dressed.places.resize(size_t(kept));
        b.dressed.places.push_back(b.dressed.places.back());
        // Shaped anew for each try, since glyph indices and the forms of neighbouring letters
        // depend on the whole string.
        b.shaped.Shape(b.dressed, font ? *font : *Font::Default(), rightToLeft);
        LayOut(b.shaped, b.dressed, room, b.laidOut);
        if (!b.laidOut.wasCut && b.laidOut.size.x <= room.width + 0.01f &&
            (wrap || b.laidOut.size.x <= GetRect().width + 0.01f))
            break;
    }
}

Label::Built& Label::LaidOut() {
    const Rect rect = GetRect();
    Built& b = Shaped();
    if (b.isLaidOut && b.laidOutIn == rect.Size()) return b;
    b.isLaidOut = true;
    b.laidOutIn = rect.Size();
    // Must come before RoomFor() below, because it changes fontSize.
    if (autoSize) FindSize(b, rect.Size());
    TextRoom room = RoomFor(fontSize, rect.width);
    room.height = rect.height;
    room.cuts = overflow != TextOverflow::Overflow;
    LayOut(b.shaped, b.dressed, room, b.laidOut);
    // Without wrapping, the room has not been given the rectangle's width, so a line that is too
    // wide is found here by comparison.
    const bool tooLong = b.laidOut.wasCut || (!wrap && b.laidOut.size.x > rect.width + 0.01f);
    if (overflow == TextOverflow::Ellipsis && tooLong) {
        Shorten(b, room);
        b.isShaped = false;  // of the shortened text: another size begins with the whole one
    }

    // Places in the label's space.
    const LaidOutText& text = b.laidOut;
    const std::vector<ShapedGlyph>& glyphs = b.shaped.Glyphs();
    // Relies on the order of Alignment, three to a row from the top left. Right is 5: 5 % 3 = 2
    // gives shareX 1, and 5 / 3 = 1 gives shareY 0.5.
    const float shareX = float(int(alignment) % 3) * 0.5f, shareY = 1 - float(int(alignment) / 3) * 0.5f;
    // The height of the text block's centre; baselines are relative to it. For a rectangle from 0
    // to 100 and a text 40 high, it is 80 at the top, 50 in the middle and 20 at the bottom.
    const float middle = LerpUnclamped(rect.y + text.size.y * 0.5f, rect.Top() - text.size.y * 0.5f, shareY);
    b.characters.clear();
    for (const PlacedGlyph& placed : text.glyphs) {
        const ShapedGlyph& glyph = glyphs[size_t(placed.glyph)];
        const TextLine& line = text.lines[size_t(placed.line)];
        // Lines are aligned one by one by their own width, not as a block.
        const float left = rect.x + (rect.width - line.width) * shareX + placed.x;
        TextCharacter character;
        character.place = b.dressed.places[size_t(glyph.letter)];
        character.letter = glyph.letter;
        character.line = placed.line;
        character.baseline = middle + line.baseline;
        character.isVisible = glyph.ink.width > 0 && glyph.ink.height > 0;
        const float size = placed.size, x = left + glyph.offset.x * size,
                    y = character.baseline + glyph.offset.y * size;
        const Rect ink{x + glyph.ink.x * size, y + glyph.ink.y * size, glyph.ink.width * size, glyph.ink.height * size};
        character.corners[0] = {ink.x, ink.y};
        character.corners[1] = {ink.x, ink.Top()};
        character.corners[2] = {ink.Right(), ink.Top()};
        character.corners[3] = {ink.Right(), ink.y};
        const TextDress& dress = b.dressed.dresses[size_t(b.dressed.dressOf[size_t(glyph.letter)])];
        // Slants around the baseline: a corner 30 above it moves 6 to the right, one below it
        // moves left.
        if (dress.italic)
            for (Vector3& corner : character.corners) corner.x += (corner.y - character.baseline) * 0.2f;
        if (dress.link >= 0) character.link = b.dressed.links[size_t(dress.link)];
        // Added for glyphs without ink too: BuildMesh() uses one index for characters and placed
        // glyphs.
        b.characters.push_back(character);
    }
    b.isAnnounced = false;
    return b;
}

// Raised outside of the building itself: handlers may ask for characters and write them.
void Label::Announce() {
    if (!built || built->isAnnounced) return;
    // Set before raising, so a handler that leads back here does not raise the event again for the
    // same building.
    built->isAnnounced = true;
    TextChanged().Raise(*this);
}

Vector2 Label::TextSize() { return LaidOut().laidOut.size; }
int Label::LineCount() { return int(LaidOut().laidOut.lines.size()); }
// The span points into a vector that the next building clears and refills, so it should not be
// kept.
std::span<TextCharacter> Label::Characters() { return LaidOut().characters; }
// Leaves isLaidOut alone, since a new layout would overwrite the corners that the caller wrote.
void Label::UpdateVertices() { MarkMeshDirty(); }
void Label::ForceMeshUpdate() {
    if (built) built->isLaidOut = false;
    MarkMeshDirty();
    CurrentMesh();
}
std::string_view Label::LinkAt(Vector2 local) {
    for (const TextCharacter& character : LaidOut().characters) {
        const Vector3 low = character.corners[0], high = character.corners[2];
        // The margin closes gaps between letters. At size 40 a letter answers 8 units to either
        // side and 40 above and below its baseline; where zones overlap, the earlier character
        // wins.
        const float margin = fontSize * 0.2f;
        if (!character.link.empty() && local.x >= low.x - margin && local.x <= high.x + margin &&
            Abs(local.y - character.baseline) <= fontSize)
            return character.link;
    }
    return {};
}

Ref<Texture> Label::MainTexture() const {
    if (!built) return nullptr;
    for (const Ref<Sprite>& sprite : built->dressed.sprites)
        if (sprite) return sprite->texture;
    return nullptr;
}

// Lets a mesh be made again when the atlas has moved on, though nothing in the label has changed.
bool Label::IsMeshStale() const { return built && built->generation != GlyphAtlas::Generation(); }

void Label::BuildMesh(GraphicMesh& mesh) {
    LaidOut();
    Announce();
    // Fetched after the handlers have run: they may have changed the text or the size, or caused
    // Built to be replaced.
    Built& b = LaidOut();
    LetterMesh letters(mesh, b.dressed.sprites);
    const TextStyle* const look = style.Get();
    const auto faded = [&](Color32 tone, float alpha) {
        return Color32(tone.r, tone.g, tone.b, int(float(tone.a) * alpha + 0.5f));
    };

    enum class Pass { Shadow, Outline, Fill };
    // One pass over the whole text for each layer, so that a letter's shadow or outline does not
    // cover its neighbour's fill.
    for (const Pass pass : {Pass::Shadow, Pass::Outline, Pass::Fill}) {
        if (pass == Pass::Shadow && (!look || look->shadow == Vector2())) continue;
        if (pass == Pass::Outline && (!look || look->outline <= 0)) continue;
        for (size_t i = 0; i < b.characters.size() && !letters.IsFull(); ++i) {
            const PlacedGlyph& placed = b.laidOut.glyphs[i];
            const ShapedGlyph& glyph = b.shaped.Glyphs()[size_t(placed.glyph)];
            const LetterMesh::Letter letter{b.characters[i], glyph, placed.size};
            const TextDress& dress = b.dressed.dresses[size_t(b.dressed.dressOf[size_t(glyph.letter)])];
            // A colour from the markup replaces the label's colour but still fades with the
            // label's alpha.
            const Color32 own = dress.hasColor ? faded(dress.color, color.a) : Color32(color);
            // Comes before the test for visibility, so the line also runs under spaces.
            if (dress.underline && pass == Pass::Fill) letters.Underline(letter, letterSpacing, own);
            if (!letter.character.isVisible) continue;

            const bool isSprite = glyph.sprite >= 0;
            const float alpha = float(dress.alpha) / 255.0f, bold = dress.bold ? 0.02f : 0;
            if (pass != Pass::Fill) {
                if (isSprite) continue;
                const bool isShadow = pass == Pass::Shadow;
                // The shadow is as wide as the outlined letter, and its offset grows with the
                // letter's size.
                const Color32 tone = faded(isShadow ? look->shadowColor : look->outlineColor, alpha * color.a);
                letters.Add(letter, {tone, tone}, look->outline + bold,
                            isShadow ? look->shadow * placed.size : Vector2());
                continue;
            }
            // Sprites keep their own colours and take over only the label's alpha.
            const Color32 tone = isSprite ? Color32(Color::White().WithAlpha(color.a)) : own;
            const bool blends = look && look->hasGradient && !isSprite;
            const auto shaded = [&](Color TextStyle::*shade) {
                return faded(blends ? Color32(Color(tone) * (look->*shade)) : tone, alpha);
            };
            letters.Add(letter, {shaded(&TextStyle::gradientTop), shaded(&TextStyle::gradientBottom)}, bold);
        }
    }
    b.generation = GlyphAtlas::Generation();
    if (PreRender.Count() > 0) PreRender.Raise(*this);
}

}  // namespace engine
