// Pictures on the interface: sprites, plain, as nine-slices or partly filled; and whole textures.
#pragma once

#include "engine/interface/Graphic.h"
#include "engine/interface/Layout.h"

namespace engine {

// Sliced: where the sprite has a border. Filled: as much of it as is asked for; a nine-slice gets shorter, and so keeps
// its ends.
enum class ImageMode { Sliced, Stretched, Filled };
enum class FillMethod { Horizontal, Vertical, Radial };
ENUM_NAMES(ImageMode, Sliced, Stretched, Filled)
ENUM_NAMES(FillMethod, Horizontal, Vertical, Radial)

class Image final : public Graphic, public LayoutSource {
    COMPONENT_TYPE(Image, Graphic)

public:
    Ref<Sprite> GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> value);          // none: a plain rectangle in its colour
    void SetOverrideSprite(Ref<Sprite> value);  // shown instead, until it is none again
    Ref<Sprite> ShownSprite() const { return overrideSprite ? overrideSprite : sprite; }

    ImageMode Mode() const { return mode; }
    void SetMode(ImageMode value);
    // Left, bottom, right, top: how far it is drawn out of its rectangle, for shadows.
    Vector4 Overhang() const { return overhang; }
    void SetOverhang(Vector4 value);
    void SetPreserveAspect(bool value);
    float PixelsPerUnitMultiplier() const { return pixelsPerUnitMultiplier; }  // larger: finer borders of a nine-slice
    void SetPixelsPerUnitMultiplier(float value);

    float FillAmount() const { return fillAmount; }  // 0 to 1; for the mode Filled
    void SetFillAmount(float value);

    void SetNativeSize();  // as large as the sprite
    Ref<Texture> MainTexture() const override;
    LayoutSize Measure(Axis axis) const override;

protected:
    void BuildMesh(GraphicMesh& mesh) override;

private:
    bool IsMeshStale() const override;
    bool IsSolid() const override { return !ShownSprite() && mode != ImageMode::Filled; }
    Vector2 NativeSize() const;
    void AddParts(GraphicMesh& mesh) const;
    Rect PictureRect() const;
    Rect FilledPart(Rect whole) const;
    void AddSlices(GraphicMesh& mesh, Rect place, const Sprite& shown) const;

    Ref<Sprite> sprite, overrideSprite;
    Ref<Texture> drawnTexture;  // a sprite may get another one
    ImageMode mode = ImageMode::Sliced;
    Vector4 overhang;
    FillMethod fillMethod = FillMethod::Horizontal;
    bool preserveAspect = false, fillCenter = true;
    bool fillFromEnd = false;  // from the right, the top, or against the clock
    float fillAmount = 1, pixelsPerUnitMultiplier = 1;
};

// A whole texture, or a part of it: what a camera drew, a repeated pattern.
class RawImage final : public Graphic {
    COMPONENT_TYPE(RawImage, Graphic)

public:
    Ref<Texture> GetTexture() const { return texture; }
    void SetTexture(Ref<Texture> value) { texture = value; }
    Rect UvRect() const { return uvRect; }  // 0 to 1; larger repeats a texture that repeats
    Ref<Texture> MainTexture() const override { return texture; }

protected:
    void BuildMesh(GraphicMesh& mesh) override;

private:
    Ref<Texture> texture;
    Rect uvRect{0, 0, 1, 1};
    float tileSize = 0;  // units for one repetition, in place of the above; 0: none
};

// A rectangle that runs through colours, from the top to the bottom, for backdrops.
class GradientImage final : public Graphic {
    COMPONENT_TYPE(GradientImage, Graphic)

public:
    void SetColors(std::vector<Color> fromTheTop);

protected:
    void BuildMesh(GraphicMesh& mesh) override;

private:
    bool IsSolid() const override { return true; }
    std::vector<Color> colors;
};

}  // namespace engine
