// Inside the interface: letters as distance fields, drawn into one texture when they are first needed. Each of
// the texture's four channels holds letters of its own. When all are full it starts anew, and texts follow.
#pragma once

#include "engine/interface/FontFace.h"

namespace engine {

class GlyphAtlas {
public:
    static constexpr int PixelsPerEm = 64;
    static constexpr int Spread = 10;  // pixels that the distance reaches out of a letter, and into it

    struct Place {
        Rect uv;
        Rect area;        // em, from the pen's place; the ink with the spread around it
        int channel = 0;  // 1 to 4; 0: nothing to see
    };
    static const Place& Find(const FontFace& face, uint32_t glyph);
    static int Generation();  // rises when all places became invalid
};

// The distance from each pixel to the edge of a shape that is given by its coverage: 128 at the edge, 255
// `spread` pixels inside. The result has `spread` pixels more on each side.
std::vector<uint8_t> DistancesOf(const std::vector<uint8_t>& coverage, int width, int height, int spread);

}  // namespace engine
