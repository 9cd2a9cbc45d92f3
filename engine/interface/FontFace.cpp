#include "engine/interface/FontFace.h"

#include "engine/core/Log.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ft.h>
#include <hb-ot.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <memory>

namespace engine {
namespace {

// What letters of other scripts are looked for in, after a font's own fallbacks.
constexpr std::string_view lastResorts[] = {"Noto Sans",           "Noto Sans Arabic",    "Noto Sans Hebrew",
                                            "Noto Sans Thai",      "Noto Sans CJK JP",    "Noto Sans Symbols",
                                            "Noto Sans Symbols 2", "Noto Sans Devanagari"};

struct Fonts {
    FT_Library library = nullptr;
    std::map<std::string, std::string> files;  // by name without ending, as written in the file's name
    std::map<std::pair<std::string, bool>, FontFace*> faces;
    int count = 0;

    Fonts() {
        if (FT_Init_FreeType(&library) != 0) Log::Error("FreeType doesn't start: texts show no letters");
        for (const char* const folder :
             {"content/fonts", "/usr/share/fonts", "/usr/local/share/fonts", "/system/fonts"}) {
            std::error_code none;
            for (std::filesystem::recursive_directory_iterator
                     at(folder, std::filesystem::directory_options::skip_permission_denied, none),
                 end;
                 !none && at != end; at.increment(none)) {
                const std::string ending = at->path().extension().string();
                if (ending == ".ttf" || ending == ".otf" || ending == ".ttc")
                    files.emplace(at->path().stem().string(), at->path().string());
            }
        }
    }
};
Fonts& The() {
    static auto* const fonts = new Fonts;  // outlives restarts
    return *fonts;
}

std::string WithoutSpaces(std::string_view text) {
    std::string joined(text);
    std::erase(joined, ' ');
    return joined;
}

}  // namespace

FontFace* FontFace::Open(const std::string& path, std::string_view family) {
    FT_Face opened = nullptr;
    for (FT_Long index = 0, count = 1; index < count; ++index) {  // a collection: the one of that name, else the first
        FT_Face next = nullptr;
        if (!The().library || FT_New_Face(The().library, path.c_str(), index, &next) != 0) break;
        count = next->num_faces;
        const bool named = next->family_name && family == next->family_name;
        if (opened && !named) {
            FT_Done_Face(next);
            continue;
        }
        if (opened) FT_Done_Face(opened);
        opened = next;
        if (named) break;
    }
    if (!opened) {
        Log::Error("The font file {0} can't be read", path);
        return nullptr;
    }
    auto* const made = new FontFace;
    made->face = opened;
    made->number = The().count++;
    hb_face_t* const data = hb_ft_face_create_referenced(opened);
    made->shaper = hb_font_create(data);
    hb_ot_font_set_funcs(made->shaper);
    hb_face_destroy(data);
    const float em = Max(float(opened->units_per_EM), 1.0f);
    hb_font_set_scale(made->shaper, opened->units_per_EM, opened->units_per_EM);
    made->ascent = float(opened->ascender) / em;
    made->descent = float(opened->descender) / em;
    const Rect capital = made->InkOf(FT_Get_Char_Index(opened, 'H'));
    if (capital.height > 0) made->capHeight = capital.Top();
    return made;
}

FontFace* FontFace::Find(std::string_view family, bool bold) {
    Fonts& fonts = The();
    const auto [known, isNew] = fonts.faces.try_emplace({std::string(family), bold}, nullptr);
    if (!isNew) return known->second;
    // A collection's name lacks the last word: "Noto Sans CJK JP" stands in NotoSansCJK-Bold.ttc.
    for (const std::string_view name : {family, family.substr(0, Min(family.rfind(' '), family.size()))}) {
        for (const char* const weight : {bold ? "-Bold" : "-Regular", bold ? "-Regular" : "-Bold", ""}) {
            const auto found = fonts.files.find(WithoutSpaces(name) + weight);
            if (found != fonts.files.end()) return known->second = Open(found->second, family);
        }
    }
    Log::Warning("The font '{0}' isn't installed", family);
    return nullptr;
}

FontFace* FontFace::FindFor(char32_t letter) {
    for (const std::string_view family : lastResorts)
        if (FontFace* const face = Find(family, true); face && face->Has(letter)) return face;
    return nullptr;
}

bool FontFace::Has(char32_t letter) const { return FT_Get_Char_Index(face, letter) != 0; }

Rect FontFace::InkOf(uint32_t glyph) const {
    hb_glyph_extents_t extents{};
    if (!hb_font_get_glyph_extents(shaper, glyph, &extents)) return {};
    const float em = 1 / Max(float(face->units_per_EM), 1.0f);
    return {float(extents.x_bearing) * em, float(extents.y_bearing + extents.height) * em, float(extents.width) * em,
            float(-extents.height) * em};
}

FontFace::Bitmap FontFace::Draw(uint32_t glyph, int pixelsPerEm) const {
    Bitmap bitmap;
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixelsPerEm));
    if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
        FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0)
        return bitmap;
    const FT_Bitmap& drawn = face->glyph->bitmap;
    bitmap.left = face->glyph->bitmap_left;
    bitmap.top = face->glyph->bitmap_top;
    bitmap.width = int(drawn.width);
    bitmap.height = int(drawn.rows);
    bitmap.coverage.resize(size_t(bitmap.width * bitmap.height));
    for (int row = 0; row < bitmap.height; ++row)
        std::copy_n(drawn.buffer + row * drawn.pitch, bitmap.width, bitmap.coverage.begin() + row * bitmap.width);
    return bitmap;
}

}  // namespace engine
