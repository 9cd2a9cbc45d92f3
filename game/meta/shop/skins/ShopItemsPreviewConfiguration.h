// How the skin shop's stage is seen, lit and turned.
#pragma once

#include "engine/async/Tween.h"
#include "engine/data/DataAsset.h"
#include "game/meta/cards/CardSettings.h"
#include "game/presentation/audio/AudioLibrary.h"

namespace flumeway {

struct SkinShopCameraSettings {
    CardType cardType = CardType::Character;
    engine::Vector3 CameraPosition;
    engine::Vector3 CameraRotation;  // degrees
    engine::Vector3 ItemScale = engine::Vector3::One();
    static const engine::FieldTable& Fields();
};

class ShopItemsPreviewConfiguration : public engine::DataAsset {
    OBJECT_TYPE(ShopItemsPreviewConfiguration, engine::DataAsset)

public:
    float moveDuration = 0.5f;  // seconds of the camera's glide
    engine::Ease easeMode = engine::Ease::OutQuad;
    SFXAudioType cameraMovementSFX = SFXAudioType::movementSwoosh;
    SkinShopCameraSettings defaultSkinShopCameraSettings;
    std::vector<SkinShopCameraSettings> skinShopCameraSettings;

    // Pixels are those of a finger's way, on a screen 1080 wide.
    float rotationSpeed = 10;         // degrees for each pixel and second
    float forceMultiplier = 1;        // degrees of spin for each pixel of a drag's last step
    float rotationResetDuration = 1;  // seconds

    engine::Color mainMenuShadowColor, shopPreviewShadowColor;
    engine::Vector3 directionalLightGamePlayRotation, directionalLightShopRotation;  // degrees

    float lightTransitionDuration = 0.25f;  // seconds, on the event's stage
    // Kept for designers; no stage reads them.
    engine::Vector3 characterSpawnMainMenuPosition, floatieSpawnMainMenuPosition, gliderSpawnMainMenuPosition;
    engine::Color neutralMainMenuShadowColor;

    const SkinShopCameraSettings& GetSkinShopCameraSettings(CardType cardType) const;  // failing that, the default
};

}  // namespace flumeway
