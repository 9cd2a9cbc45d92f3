/*
 * Lists the fields of both types in their tables, and picks the camera settings of a card type by
 * a linear search.
 */
#include "game/meta/shop/skins/ShopItemsPreviewConfiguration.h"

namespace flumeway {

using namespace engine;

FIELDS(SkinShopCameraSettings, FIELD_AS(cardType, "CardType"), CameraPosition, CameraRotation, ItemScale)
FIELDS(ShopItemsPreviewConfiguration, moveDuration, easeMode, lightTransitionDuration, cameraMovementSFX,
       defaultSkinShopCameraSettings, skinShopCameraSettings, characterSpawnMainMenuPosition,
       floatieSpawnMainMenuPosition, gliderSpawnMainMenuPosition, rotationSpeed, forceMultiplier, rotationResetDuration,
       mainMenuShadowColor, neutralMainMenuShadowColor, shopPreviewShadowColor, directionalLightGamePlayRotation,
       directionalLightShopRotation)

const SkinShopCameraSettings& ShopItemsPreviewConfiguration::GetSkinShopCameraSettings(CardType cardType) const {
    // The first entry of a type wins if there are two, and an empty list gives the default. The
    // result refers into this asset, so it must not be kept across a change of the list.
    const auto found = std::ranges::find(skinShopCameraSettings, cardType, &SkinShopCameraSettings::cardType);
    return found == skinShopCameraSettings.end() ? defaultSkinShopCameraSettings : *found;
}

}  // namespace flumeway
