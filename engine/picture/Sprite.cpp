#include "engine/picture/Sprite.h"

#include "engine/picture/DrawList.h"

namespace engine {

FIELDS(Sprite, texture, rect, border, pivot, pixelsPerUnit)
FIELDS(SpriteRenderer, sprite, color, flipX, flipY)

Sprite& Sprite::Create(Texture& texture, Rect rect, Vector4 border) {
    auto* const sprite = new Sprite;
    sprite->SetName(texture.Name());
    sprite->texture = &texture;
    sprite->rect = rect;
    sprite->border = border;
    return *sprite;
}

Rect Sprite::PixelRect() const {
    if (rect.width > 0 && rect.height > 0) return rect;
    return texture ? Rect{0, 0, float(texture->Width()), float(texture->Height())} : Rect{};
}
Rect Sprite::UvRect() const {
    if (!texture) return {0, 0, 1, 1};
    const Rect pixels = PixelRect();
    const Vector2 size = texture->Size();
    return {pixels.x / size.x, pixels.y / size.y, pixels.width / size.x, pixels.height / size.y};
}

namespace {

Rect LocalRect(const Sprite& sprite) {
    const Vector2 size = sprite.PixelRect().Size() / Max(sprite.pixelsPerUnit, 0.001f);
    return {-size.x * sprite.pivot.x, -size.y * sprite.pivot.y, size.x, size.y};
}

}  // namespace

Bounds SpriteRenderer::WorldBounds() const {
    if (!sprite) return {Owner().Position(), {}};
    const Rect rect = LocalRect(*sprite);
    return Bounds::FromMinMax({rect.x, rect.y, 0}, {rect.Right(), rect.Top(), 0}).Transformed(Owner().World());
}

void SpriteRenderer::Draw(DrawList& list, const Camera&) {
    if (!sprite || !sprite->texture) return;
    const Rect rect = LocalRect(*sprite), uv = sprite->UvRect();
    DrawList::Flat flat;
    flat.material = GetMaterial().Get();
    flat.texture = sprite->texture.Get();
    flat.renderer = &properties;
    flat.order = sortingOrder;
    flat.center = Owner().Position();
    const DrawList::Room room = list.AddFlat(flat, 4, 6, Owner().World());
    for (int i = 0; i < 4; ++i) {
        const bool right = i == 1 || i == 2, top = i >= 2;
        room.vertices[size_t(i)] = {{right ? rect.Right() : rect.x, top ? rect.Top() : rect.y, 0},
                                    {right != flipX ? uv.Right() : uv.x, top != flipY ? uv.Top() : uv.y},
                                    color,
                                    {}};
    }
    for (size_t i = 0; i < 6; ++i) room.indices[i] = room.first + std::array{0u, 1u, 2u, 0u, 2u, 3u}[i];
}

}  // namespace engine
