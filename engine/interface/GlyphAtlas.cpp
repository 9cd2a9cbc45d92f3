#include "engine/interface/GlyphAtlas.h"

#include "engine/core/Static.h"
#include "engine/picture/Material.h"
#include "engine/scene/Ownership.h"

#include <map>

namespace engine {
namespace {

constexpr int side = 1024;

struct State {
    std::map<std::pair<int, uint32_t>, GlyphAtlas::Place> places;
    Ref<Texture> texture;
    int channel = 0, x = 0, y = 0, rowHeight = 0;  // where the next letter goes
    int generation = 0;
};
Static<State> state;

void Begin(State& s) {
    s.places.clear();
    s.channel = s.x = s.y = s.rowHeight = 0;
    ++s.generation;
    const std::vector<Color32> empty(size_t(side * side), Color32(0, 0, 0, 0));
    if (!s.texture) s.texture = &UntilRestart(Texture::Create("letters", side, side, empty, {.isColor = false}));
    else std::copy(empty.begin(), empty.end(), s.texture->Edit().begin());
    ShaderValues::Global().SetTexture("_Letters", s.texture);
}

// Finds room; moves on to the next row, channel, or a new beginning.
void MakeRoom(State& s, int width, int height) {
    if (s.x + width > side) {
        s.x = 0;
        s.y += s.rowHeight;
        s.rowHeight = 0;
    }
    if (s.y + height > side) {
        s.x = s.y = s.rowHeight = 0;
        if (++s.channel == 4) Begin(s);
    }
    s.rowHeight = Max(s.rowHeight, height);
}

// Squared distances along one line to the nearest point, each point lying `from` deep (a lower envelope of parabolas).
void Envelope(float* values, int count, int step, std::vector<float>& from, std::vector<int>& apex,
              std::vector<float>& border) {
    for (int i = 0; i < count; ++i) from[size_t(i)] = values[i * step];
    int last = 0;
    apex[0] = 0;
    border[0] = -1e20f;
    border[1] = 1e20f;
    for (int i = 1; i < count; ++i) {
        float meet;
        for (;;) {
            const int top = apex[size_t(last)];
            meet = (from[size_t(i)] - from[size_t(top)] + float(i * i - top * top)) / float(2 * (i - top));
            if (meet > border[size_t(last)]) break;
            --last;  // hidden below the new one
        }
        ++last;
        apex[size_t(last)] = i;
        border[size_t(last)] = meet;
        border[size_t(last) + 1] = 1e20f;
    }
    for (int i = 0, k = 0; i < count; ++i) {
        while (border[size_t(k) + 1] < float(i)) ++k;
        const int top = apex[size_t(k)];
        values[i * step] = from[size_t(top)] + float((i - top) * (i - top));
    }
}

}  // namespace

// FreeType draws distance fields as well, but takes 11 to 28 ms for a letter, and this 0.15.
std::vector<uint8_t> DistancesOf(const std::vector<uint8_t>& coverage, int width, int height, int spread) {
    constexpr float far = 1e10f;
    const int columns = width + 2 * spread, rows = height + 2 * spread, longer = Max(columns, rows);
    std::vector<float> outside(size_t(columns * rows), far), inside(size_t(columns * rows), 0);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const float share = float(coverage[size_t(y * width + x)]) / 255.0f;
            const size_t at = size_t((y + spread) * columns + x + spread);
            if (share >= 1) {
                outside[at] = 0;
                inside[at] = far;
            } else if (share > 0) {  // the edge runs through this pixel
                const float off = 0.5f - share;
                outside[at] = off > 0 ? off * off : 0;
                inside[at] = off < 0 ? off * off : 0;
            }
        }
    }
    std::vector<float> from(size_t(longer), 0), border(size_t(longer) + 1, 0);
    std::vector<int> apex(size_t(longer), 0);
    for (std::vector<float>* const field : {&outside, &inside}) {
        for (int x = 0; x < columns; ++x) Envelope(field->data() + x, rows, columns, from, apex, border);
        for (int y = 0; y < rows; ++y) Envelope(field->data() + y * columns, columns, 1, from, apex, border);
    }
    std::vector<uint8_t> distances(size_t(columns * rows));
    for (size_t i = 0; i < distances.size(); ++i) {
        const float distance = Sqrt(inside[i]) - Sqrt(outside[i]);
        distances[i] = uint8_t(Clamp(127.5f + distance * 127.5f / float(spread) + 0.5f, 0.0f, 255.0f));
    }
    return distances;
}

int GlyphAtlas::Generation() { return state->generation; }

const GlyphAtlas::Place& GlyphAtlas::Find(const FontFace& face, uint32_t glyph) {
    State& s = *state;
    if (!s.texture) Begin(s);
    const std::pair key(face.Number(), glyph);
    const auto known = s.places.find(key);
    if (known != s.places.end()) return known->second;

    const FontFace::Bitmap bitmap = face.Draw(glyph, PixelsPerEm);
    const int width = bitmap.width + 2 * Spread, height = bitmap.height + 2 * Spread;
    if (bitmap.width == 0 || width > side || height > side) return s.places[key];
    MakeRoom(s, width, height);
    const std::vector<uint8_t> distances = DistancesOf(bitmap.coverage, bitmap.width, bitmap.height, Spread);
    const std::span<Color32> pixels = s.texture->Edit(s.x, s.y, width, height);
    for (int row = 0; row < height; ++row) {
        for (int column = 0; column < width; ++column) {
            Color32& pixel = pixels[size_t((s.y + height - 1 - row) * side + s.x + column)];
            (&pixel.r)[s.channel] = distances[size_t(row * width + column)];
        }
    }
    constexpr float em = 1.0f / PixelsPerEm, part = 1.0f / side;
    GlyphAtlas::Place place;
    place.channel = s.channel + 1;
    place.uv = {float(s.x) * part, float(s.y) * part, float(width) * part, float(height) * part};
    place.area = {float(bitmap.left - Spread) * em, float(bitmap.top - bitmap.height - Spread) * em, float(width) * em,
                  float(height) * em};
    s.x += width;
    return s.places[key] = place;
}

}  // namespace engine
