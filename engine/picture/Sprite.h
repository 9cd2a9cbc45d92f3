// A piece of a texture: what the interface draws as images, and what stands in the world as a flat picture.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/picture/Renderer.h"

namespace engine {

// As a file: {"type": "Sprite", "texture": "pictures/icons", "rect": [0, 0, 64, 64], "border": [20, 20, 20, 20]}. A
// picture without such a file is a sprite by itself.
class Sprite : public DataAsset {
    OBJECT_TYPE(Sprite, DataAsset)

public:
    Ref<Texture> texture;
    Rect rect;       // pixels, from the lower left; without size: the whole texture
    Vector4 border;  // left, bottom, right, top, in pixels: the parts of a nine-slice that keep their size
    Vector2 pivot{0.5f, 0.5f};
    float pixelsPerUnit = 100;

    static Sprite& Create(Texture& texture, Rect rect = {}, Vector4 border = {});
    Rect PixelRect() const;
    Rect UvRect() const;    // 0 to 1
    virtual void Need() {}  // it is about to be shown: those that are made on demand begin
};

class SpriteRenderer : public Renderer {
    COMPONENT_TYPE(SpriteRenderer, Renderer)

public:
    Ref<Sprite> sprite;
    Color color = Color::White();
    bool flipX = false, flipY = false;

    Bounds WorldBounds() const override;

protected:
    void Draw(DrawList& list, const Camera& camera) override;
};

}  // namespace engine
