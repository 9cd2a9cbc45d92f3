// Faces for labels, found among the installed fonts by name, and how their letters are dressed. What a font
// lacks comes from its fallbacks, then from any installed font that has it.
#pragma once

#include "engine/data/DataAsset.h"

namespace engine {

// As a file: {"type": "Font", "family": "Cherry Bomb", "fallbacks": ["ui/fonts/text"]}
class Font final : public DataAsset {
    OBJECT_TYPE(Font, DataAsset)

public:
    std::string family = "Quicksand";
    bool bold = true;
    float scale = 1;                   // of its letters, against those of the others
    float lineHeight = 1.25f;          // from line to line, as a share of the size
    std::vector<Ref<Font>> fallbacks;  // in order; may grow while the game runs

    static Ref<Font> Default();
    // "ZH-TW", "JA": how letters that languages share are written, in texts that are set from now on.
    static void SetLanguage(std::string_view code);
    static const std::string& Language();
};

// Shares are of the letter size. The outline lies outside the letters, the shadow is hard.
class TextStyle final : public DataAsset {
    OBJECT_TYPE(TextStyle, DataAsset)

public:
    float outline = 0;  // up to 0.16
    Color outlineColor;
    Vector2 shadow;  // x to the right, y upwards
    Color shadowColor;
    bool hasGradient = false;  // from the top of each line to its bottom, times the label's colour
    Color gradientTop = Color::White(), gradientBottom = Color::White();
};

}  // namespace engine
