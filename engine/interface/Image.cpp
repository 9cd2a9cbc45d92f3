#include "engine/interface/Image.h"

namespace engine {

FIELDS(Image, sprite, mode, overhang, preserveAspect, fillCenter, fillMethod, fillAmount, fillFromEnd,
       pixelsPerUnitMultiplier)
FIELDS(RawImage, texture, uvRect, tileSize)
FIELDS(GradientImage, colors)

namespace {

// Sets a value that the mesh depends on.
template <class T>
void Set(Graphic& graphic, T& field, T value) {
    if (field == value) return;
    field = value;
    graphic.MarkMeshDirty();
}

// The part of a fan around the middle, clockwise from the top, that covers `amount` of the rectangle.
void AddRadial(GraphicMesh& mesh, const Rect& place, const Rect& uv, Color32 color, float amount, bool againstClock) {
    const auto add = [&](Vector2 share) {
        return mesh.Add({place.x + place.width * share.x, place.y + place.height * share.y},
                        {uv.x + uv.width * share.x, uv.y + uv.height * share.y}, color);
    };
    const auto edge = [&](float turn) {  // where the ray at that share of a turn leaves the square
        const float x = Sin(turn * 2 * Pi), y = Cos(turn * 2 * Pi), reach = 0.5f / Max(Abs(x), Abs(y));
        return Vector2(0.5f + (againstClock ? -x : x) * reach, 0.5f + y * reach);
    };
    const int middle = add({0.5f, 0.5f});
    int last = add(edge(0));
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f, 1.0f}) {
        const int next = add(edge(Min(corner, amount)));
        if (againstClock) mesh.AddTriangle(middle, next, last);
        else mesh.AddTriangle(middle, last, next);
        last = next;
        if (corner >= amount) return;
    }
}

}  // namespace

void Image::SetSprite(Ref<Sprite> value) {
    if (sprite == value) return;
    sprite = value;
    MarkMeshDirty();
    Layout::Mark(Owner());
    if (value && IsActiveAndEnabled()) value->Need();  // at once: in this frame it is made before meshes are built
}
void Image::SetOverrideSprite(Ref<Sprite> value) { Set(*this, overrideSprite, value); }
void Image::SetMode(ImageMode value) { Set(*this, mode, value); }
void Image::SetOverhang(Vector4 value) { Set(*this, overhang, value); }
void Image::SetPreserveAspect(bool value) { Set(*this, preserveAspect, value); }
void Image::SetPixelsPerUnitMultiplier(float value) { Set(*this, pixelsPerUnitMultiplier, value); }
void Image::SetFillAmount(float value) { Set(*this, fillAmount, Clamp01(value)); }

Ref<Texture> Image::MainTexture() const {
    const Ref<Sprite> shown = ShownSprite();
    return shown ? shown->texture : nullptr;
}
// Sprites are drawn for 100 pixels to a unit of the world, which is one unit of the interface for each pixel.
Vector2 Image::NativeSize() const {
    const Ref<Sprite> shown = ShownSprite();
    return shown ? shown->PixelRect().Size() * (100 / Max(shown->pixelsPerUnit, 0.01f)) : Vector2();
}
void Image::SetNativeSize() {
    if (ShownSprite()) GetRectTransform().SetSize(NativeSize());
}
LayoutSize Image::Measure(Axis axis) const {
    if (!ShownSprite()) return {0, 0, -1};
    const Vector2 size = NativeSize();
    return {0, axis == Axis::Horizontal ? size.x : size.y, -1};
}

bool Image::IsMeshStale() const {
    const Ref<Sprite> shown = ShownSprite();
    return shown && shown->texture != drawnTexture;
}

void Image::BuildMesh(GraphicMesh& mesh) {
    if (const Ref<Sprite> shown = ShownSprite()) {
        shown->Need();
        drawnTexture = shown->texture;
    }
    AddParts(mesh);
    // Where each corner is on the image, for effects that run over it.
    const Rect rect = GetRect();
    for (FlatVertex& vertex : mesh.vertices) {
        vertex.extra.b = uint8_t(InverseLerp(rect.x, rect.Right(), vertex.position.x) * 255);
        vertex.extra.a = uint8_t(InverseLerp(rect.y, rect.Top(), vertex.position.y) * 255);
    }
}

void Image::AddParts(GraphicMesh& mesh) const {
    const Ref<Sprite> shown = ShownSprite();
    const Vector4 border = shown ? shown->border : Vector4();
    Rect place = PictureRect(), uv = shown ? shown->UvRect() : Rect{0, 0, 1, 1};
    if (mode == ImageMode::Filled) {
        if (fillAmount <= 0) return;
        if (fillMethod == FillMethod::Radial) return AddRadial(mesh, place, uv, color, fillAmount, fillFromEnd);
        place = FilledPart(place);
        if (border == Vector4()) uv = FilledPart(uv);
    }
    if (mode == ImageMode::Stretched || border == Vector4()) mesh.AddQuad(place, uv, color);
    else AddSlices(mesh, place, *shown);
}

// With what hangs over its own place, and with bars where its proportions are kept.
Rect Image::PictureRect() const {
    const Rect own = GetRect();
    const Rect place{own.x - overhang.x, own.y - overhang.y, own.width + overhang.x + overhang.z,
                     own.height + overhang.y + overhang.w};
    const Vector2 native = NativeSize();
    if (!preserveAspect || native.x <= 0 || native.y <= 0 || place.width <= 0 || place.height <= 0) return place;
    const Vector2 size = native * Min(place.width / native.x, place.height / native.y), middle = place.Center();
    return {middle.x - size.x * 0.5f, middle.y - size.y * 0.5f, size.x, size.y};
}

Rect Image::FilledPart(Rect whole) const {
    const bool isWide = fillMethod == FillMethod::Horizontal;
    float& length = isWide ? whole.width : whole.height;
    if (fillFromEnd) (isWide ? whole.x : whole.y) += length * (1 - fillAmount);
    length *= fillAmount;
    return whole;
}

// Nine parts: the corners keep their size, the rest is stretched between them.
void Image::AddSlices(GraphicMesh& mesh, Rect place, const Sprite& shown) const {
    const Vector4 border = shown.border;
    const Color32 tone = color;
    const Rect uv = shown.UvRect();
    const Vector2 pixels = shown.PixelRect().Size();
    const float unit = 100 / Max(shown.pixelsPerUnit * pixelsPerUnitMultiplier, 0.01f);
    // Borders keep their size until there is no room for both.
    const float squeezeX = border.x + border.z > 0 ? Min(1.0f, place.width / ((border.x + border.z) * unit)) : 1;
    const float squeezeY = border.y + border.w > 0 ? Min(1.0f, place.height / ((border.y + border.w) * unit)) : 1;
    const float x[4] = {place.x, place.x + border.x * unit * squeezeX, place.Right() - border.z * unit * squeezeX,
                        place.Right()};
    const float y[4] = {place.y, place.y + border.y * unit * squeezeY, place.Top() - border.w * unit * squeezeY,
                        place.Top()};
    const float u[4] = {uv.x, uv.x + uv.width * border.x / pixels.x, uv.Right() - uv.width * border.z / pixels.x,
                        uv.Right()};
    const float v[4] = {uv.y, uv.y + uv.height * border.y / pixels.y, uv.Top() - uv.height * border.w / pixels.y,
                        uv.Top()};
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) mesh.Add({x[column], y[row]}, {u[column], v[row]}, tone);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            if (x[column + 1] <= x[column] || y[row + 1] <= y[row] || (row == 1 && column == 1 && !fillCenter))
                continue;
            const int corner = row * 4 + column;
            mesh.AddTriangle(corner, corner + 4, corner + 5);
            mesh.AddTriangle(corner, corner + 5, corner + 1);
        }
    }
}

void RawImage::BuildMesh(GraphicMesh& mesh) {
    const Rect rect = GetRect();
    mesh.AddQuad(rect, tileSize > 0 ? Rect{0, 0, rect.width / tileSize, rect.height / tileSize} : uvRect, color);
}

void GradientImage::SetColors(std::vector<Color> fromTheTop) { Set(*this, colors, std::move(fromTheTop)); }
void GradientImage::BuildMesh(GraphicMesh& mesh) {
    const Rect rect = GetRect();
    const int steps = Max(int(colors.size()) - 1, 1);
    const auto tone = [&](int i) {
        return color * (colors.empty() ? Color::White() : colors[size_t(Min(i, int(colors.size()) - 1))]);
    };
    for (int i = 0; i < steps; ++i) {
        const float height = rect.height / float(steps);
        const size_t first = mesh.vertices.size();
        mesh.AddQuad({rect.x, rect.Top() - height * float(i + 1), rect.width, height}, {}, tone(i + 1));
        mesh.vertices[first + 1].color = mesh.vertices[first + 2].color = tone(i);
    }
}

}  // namespace engine
