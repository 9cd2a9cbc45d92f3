// Inside the interface: one installed font file, opened for shaping and for drawing its letters. All measures
// are shares of the letter size (em).
#pragma once

#include "engine/core/Maths.h"

#include <string>
#include <string_view>
#include <vector>

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

class FontFace {
public:
    // "Cherry Bomb", "Noto Sans Arabic", "Noto Sans CJK JP". A name that isn't installed is reported once: null.
    static FontFace* Find(std::string_view family, bool bold);
    // Any installed face that has the letter, for texts in other scripts; null where there is none.
    static FontFace* FindFor(char32_t letter);

    bool Has(char32_t letter) const;
    int Number() const { return number; }  // small and unique
    float ascent = 1, descent = -0.25f, capHeight = 0.7f;

    Rect InkOf(uint32_t glyph) const;  // from the pen's place on the baseline; no size: nothing to see
    struct Bitmap {
        int left = 0, top = 0, width = 0, height = 0;  // pixels from the pen, top: of the first row
        std::vector<uint8_t> coverage;                 // rows from the top
    };
    Bitmap Draw(uint32_t glyph, int pixelsPerEm) const;
    hb_font_t* Shaper() const { return shaper; }

private:
    FontFace() = default;
    static FontFace* Open(const std::string& path, std::string_view family);
    FT_FaceRec_* face = nullptr;
    hb_font_t* shaper = nullptr;
    int number = 0;
};

}  // namespace engine
