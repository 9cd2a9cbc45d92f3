// A page on which the player cuts a round piece out of a picture: drag it, and make it larger or smaller.
#pragma once

#include "engine/core/Event.h"
#include "engine/interface/Image.h"
#include "engine/interface/Selectable.h"

namespace flumeway {

class ImageCropper : public engine::Component, public engine::DragHandler {
    COMPONENT_TYPE(ImageCropper, engine::Component)

public:
    using Texture = engine::Ref<engine::Texture>;
    using Cropped = std::function<void(const Texture& piece)>;  // none: the player didn't want to

    static bool IsOpen();
    static void Show(const Texture& picture, Cropped cropped);  // nothing while it is open
    static engine::Event<>& CropFinished();                     // after the piece was handed over, or none

    void Confirm();
    void Cancel() { Finish(nullptr); }
    void OnDrag(engine::PointerEvent& event) override;

protected:
    void OnFrame() override { Arrange(); }

private:
    void Arrange();
    void Finish(const Texture& piece);
    engine::Rect Piece() const;  // of the picture, in pixels

    engine::Ref<engine::RectTransform> window;
    engine::Ref<engine::RawImage> image;
    engine::Ref<engine::Slider> zoom;
    Texture picture;
    engine::Vector2 center{0.5f, 0.5f};  // of the piece, as a share of the picture
    Cropped cropped;
};

}  // namespace flumeway
