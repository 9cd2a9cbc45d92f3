#include "game/race/flow/profiles/PlayerProfilePicture.h"

#include "engine/core/Base64.h"
#include "engine/scene/Ownership.h"
#include "engine/scene/Scene.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/profiles/PlayerProfileGenerator.h"
#include "game/sdk/local/ImageCropper.h"
#include "game/sdk/local/PictureGallery.h"

namespace flumeway {

using namespace engine;

namespace {

const PlayerPrefsString storedPicture("Tolvex_PlayerProfilePicture");
Static<Ref<Sprite>> profilePicture;
Static<bool> isLoaded;

void TryLoad() {
    if (std::exchange(*isLoaded, true) || !PlayerProfilePicture::HasProfilePicture()) return;
    if (Texture* const texture = Texture::FromPng("player", FromBase64(storedPicture.Value())))
        *profilePicture = PlayerProfilePicture::ConvertToSprite(texture, false);
}

void Save(const Texture& texture) {
    constexpr int Side = PlayerProfilePicture::Side;
    storedPicture.SetValue(ToBase64(EncodePng(texture.Resampled(Side, Side), Side, Side)));
}

}  // namespace

bool PlayerProfilePicture::HasProfilePicture() { return !storedPicture.Value().empty(); }

PlayerProfilePicture::Sprite PlayerProfilePicture::GetAnonymPicture() {
    const Ref<PlayerProfileGenerator> generator = PlayerProfileGenerator::Registered();
    return generator ? generator->GetAnonymPicture() : nullptr;
}
PlayerProfilePicture::Sprite PlayerProfilePicture::GetPlayerProfilePicture() {
    TryLoad();
    return *profilePicture ? *profilePicture : GetAnonymPicture();
}

PlayerProfilePicture::Sprite PlayerProfilePicture::ConvertToSprite(Picture texture, bool save) {
    if (save) Save(*texture);
    return &UntilRestart(engine::Sprite::Create(UntilRestart(*texture)));  // any view may still show an earlier one
}

void PlayerProfilePicture::GetPickedImage(Image imageOut, bool crop, std::function<void()> withoutPicture) {
    constexpr int LongestSide = 1024;
    PictureGallery::GetImage([=](const std::string& path) {
        const Picture texture = path.empty() ? nullptr : PictureGallery::LoadImageAtPath(path, LongestSide);
        if (!texture) {
            if (!path.empty()) Log::Error("Couldn't load texture from {0}", path);
            if (withoutPicture) withoutPicture();
            return;
        }
        if (!crop && imageOut) return imageOut->SetSprite(ConvertToSprite(texture, true));
        if (crop) Crop(imageOut, texture);
        if (const Ref<ImageCropper> cropper = Scenes::FindComponent<ImageCropper>()) OwnedBy(*cropper, *texture);
        else Destroy(texture);
    });
}

void PlayerProfilePicture::Crop(Image imageOut, Picture texture) {
    if (ImageCropper::IsOpen() || GameManager::GameStarted()) return;
    ImageCropper::Show(texture, [=](const Picture& piece) {
        if (piece) *profilePicture = ConvertToSprite(piece, true);
        if (imageOut) imageOut->SetSprite(GetPlayerProfilePicture());
        if (!piece) return;
        if (const Ref<PlayerProfile> profile = PlayerProfileGenerator::PlayersProfile())
            profile->Picture = *profilePicture;
        OnPictureChanged.Raise(*profilePicture);
    });
}

}  // namespace flumeway
