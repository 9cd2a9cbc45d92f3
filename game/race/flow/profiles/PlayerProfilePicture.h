// The player's picture: a photo that he picked and cut, or the anonymous one. It is stored as a small PNG.
#pragma once

#include "engine/core/StaticEvent.h"
#include "engine/interface/Image.h"

namespace flumeway {

struct PlayerProfilePicture {
    using Sprite = engine::Ref<engine::Sprite>;
    using Picture = engine::Ref<engine::Texture>;
    using Image = engine::Ref<engine::Image>;
    static constexpr int Side = 512;  // pixels of what is stored
    inline static engine::StaticEvent<Sprite> OnPictureChanged;

    static bool HasProfilePicture();
    static Sprite GetPlayerProfilePicture();  // without a photo the next one
    static Sprite GetAnonymPicture();         // none until the game's scene is there

    // Lets the player pick one, which `imageOut` then shows; with `crop` he cuts it first. `withoutPicture` is
    // called when he picks none, or one that cannot be read.
    static void GetPickedImage(Image imageOut, bool crop, std::function<void()> withoutPicture = nullptr);
    static void Crop(Image imageOut, Picture texture);  // nothing during a race
    static Sprite ConvertToSprite(Picture texture, bool save);
};

}  // namespace flumeway
