// Inside the interface: what is drawn for the letters of a text. A letter's corners are its ink's and may have been
// moved; its quad is stretched from them to the area that its distance field takes.
#pragma once

#include "engine/interface/Graphic.h"
#include "engine/interface/TextLayout.h"

namespace engine {

struct TextCharacter;

class LetterMesh {
public:
    struct Letter {
        const TextCharacter& character;
        const ShapedGlyph& glyph;
        float size;
    };
    struct Tones {
        Color32 top, bottom;
    };

    LetterMesh(GraphicMesh& mesh, const std::vector<Ref<Sprite>>& sprites) : mesh(mesh), sprites(sprites) {}

    bool IsFull() const { return mesh.vertices.size() > 65000; }
    void Add(const Letter& letter, const Tones& tones, float wider, Vector2 move = {});  // wider: em, moved: units
    void Underline(const Letter& letter, float letterSpacing, Color32 tone);  // reaches to the next letter's line

private:
    struct Picture {
        Rect uv, area;  // the area in em, from the pen
        Color32 extra{255, 0, 0, 0};
    };
    std::optional<Picture> Find(const ShapedGlyph& glyph, float wider) const;  // none: there is nothing to see

    GraphicMesh& mesh;
    const std::vector<Ref<Sprite>>& sprites;  // those among the letters
};

}  // namespace engine
