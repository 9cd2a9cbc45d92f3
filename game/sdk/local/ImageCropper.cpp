#include "game/sdk/local/ImageCropper.h"

#include "engine/core/StaticEvent.h"
#include "engine/data/Assets.h"
#include "engine/scene/Scene.h"

namespace flumeway {

using namespace engine;

FIELDS(ImageCropper, window, image, zoom)
METHODS(ImageCropper, Confirm, Cancel)

static Static<Ref<ImageCropper>> openCropper;
static Static<Event<>> finished;

bool ImageCropper::IsOpen() { return bool(*openCropper); }
Event<>& ImageCropper::CropFinished() { return *finished; }

void ImageCropper::Show(const Texture& picture, Cropped cropped) {
    const Ref<SceneObject> look = IsOpen() ? nullptr : Assets::Template("ui/panels/cropper");
    if (!look) return;
    ImageCropper& page = *Copy(*look).FindBelow<ImageCropper>();
    *openCropper = &page;
    page.picture = picture;
    page.cropped = std::move(cropped);
    page.image->SetTexture(picture);
    page.Arrange();
}

Rect ImageCropper::Piece() const {
    const Vector2 size = picture->Size();
    const float side = Min(size.x, size.y) / zoom->Value();
    return {center.x * size.x - side / 2, center.y * size.y - side / 2, side, side};
}

// The piece never leaves the picture, and fills the window.
void ImageCropper::Arrange() {
    const Vector2 size = picture->Size(), half = Piece().Size() * 0.5f;
    center.x = Clamp(center.x, half.x / size.x, 1 - half.x / size.x);
    center.y = Clamp(center.y, half.y / size.y, 1 - half.y / size.y);
    const float scale = window->Width() / Piece().width;
    RectTransform& place = image->GetRectTransform();
    place.SetSize(size * scale);
    place.SetAnchoredPosition(Vector2((0.5f - center.x) * size.x, (0.5f - center.y) * size.y) * scale);
}

void ImageCropper::OnDrag(PointerEvent& event) {
    Vector2 from, to;
    if (!window->ScreenToLocal(event.position - event.delta, from) || !window->ScreenToLocal(event.position, to))
        return;
    const Vector2 moved = (to - from) * (Piece().width / window->Width());
    center = center - Vector2(moved.x / picture->Size().x, moved.y / picture->Size().y);
    Arrange();
}

void ImageCropper::Confirm() {
    const Rect piece = Piece();
    const int side = Max(int(piece.width), 1), left = int(piece.x), bottom = int(piece.y);
    const std::span<const Color32> pixels = picture->Pixels();
    std::vector<Color32> round(size_t(side) * size_t(side), Color32(0, 0, 0, 0));
    const float radius = float(side) / 2;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            if ((Vector2(float(x) + 0.5f, float(y) + 0.5f) - Vector2(radius, radius)).Length() <= radius)
                round[size_t(y * side + x)] =
                    pixels[size_t(Min(bottom + y, picture->Height() - 1)) * size_t(picture->Width()) +
                           size_t(Min(left + x, picture->Width() - 1))];
    Finish(&engine::Texture::Create("cropped", side, side, round));
}

void ImageCropper::Finish(const Texture& piece) {
    const Cropped tell = std::exchange(cropped, nullptr);
    if (!tell) return;
    *openCropper = nullptr;
    Destroy(&Owner().Root());
    tell(piece);
    finished->Raise();
}

}  // namespace flumeway
