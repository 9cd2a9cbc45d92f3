#include "engine/interface/LetterMesh.h"

#include "engine/interface/GlyphAtlas.h"
#include "engine/interface/Label.h"

namespace engine {

std::optional<LetterMesh::Picture> LetterMesh::Find(const ShapedGlyph& glyph, float wider) const {
    if (glyph.sprite >= 0) {
        const Ref<Sprite> sprite = sprites[size_t(glyph.sprite)];
        if (!sprite) return std::nullopt;
        return Picture{sprite->UvRect(), glyph.ink, {0, 0, 0, 0}};
    }
    if (!glyph.face || !Graphics::HasDevice()) return Picture{{}, glyph.ink};
    const GlyphAtlas::Place& place = GlyphAtlas::Find(*glyph.face, glyph.glyph);
    if (place.channel == 0) return std::nullopt;
    const float scale = glyph.scale;
    const Rect area{place.area.x * scale, place.area.y * scale, place.area.width * scale, place.area.height * scale};
    const float edge = 0.5f - wider * float(GlyphAtlas::PixelsPerEm) / (scale * 2 * float(GlyphAtlas::Spread));
    return Picture{place.uv, area, {place.channel, int(Clamp01(edge) * 255 + 0.5f), 0, 0}};
}

void LetterMesh::Add(const Letter& letter, const Tones& tones, float wider, Vector2 move) {
    const std::optional<Picture> picture = Find(letter.glyph, wider);
    if (!picture) return;
    const Rect &ink = letter.glyph.ink, &area = picture->area, &uv = picture->uv;
    const Vector3* const c = letter.character.corners;
    const auto corner = [&](float x, float y) {
        const float across = (x - ink.x) / ink.width, up = (y - ink.y) / ink.height;
        const Vector3 low = LerpUnclamped(c[0], c[3], across), high = LerpUnclamped(c[1], c[2], across);
        return LerpUnclamped(low, high, up) + Vector3(move);
    };
    const int first = mesh.Add(corner(area.x, area.y), {uv.x, uv.y}, tones.bottom, picture->extra);
    mesh.Add(corner(area.x, area.Top()), {uv.x, uv.Top()}, tones.top, picture->extra);
    mesh.Add(corner(area.Right(), area.Top()), {uv.Right(), uv.Top()}, tones.top, picture->extra);
    mesh.Add(corner(area.Right(), area.y), {uv.Right(), uv.y}, tones.bottom, picture->extra);
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
}

void LetterMesh::Underline(const Letter& letter, float letterSpacing, Color32 tone) {
    const float size = letter.size, left = letter.character.corners[0].x - letter.glyph.ink.x * size;
    const size_t first = mesh.vertices.size();
    mesh.AddQuad(
        {left, letter.character.baseline - size * 0.17f, (letter.glyph.advance + letterSpacing) * size, size * 0.06f},
        {}, tone);
    for (size_t corner = first; corner < mesh.vertices.size(); ++corner) mesh.vertices[corner].extra = {255, 0, 0, 0};
}

}  // namespace engine
