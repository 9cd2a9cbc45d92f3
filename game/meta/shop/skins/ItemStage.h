// A stage on which the items of cards stand, each on a turntable, and a camera that draws it into a picture for a
// screen. How it is framed and lit is in its configuration.
#pragma once

#include "engine/picture/Camera.h"
#include "engine/picture/Sprite.h"
#include "game/meta/shop/skins/ShopItemsPreviewConfiguration.h"

namespace flumeway {

class ItemStage {
public:
    using Object = engine::Ref<engine::SceneObject>;

    bool IsTouchingPreviewZone() const { return isTouchingPreviewZone; }
    void SetTouchingPreviewZone(bool value) { isTouchingPreviewZone = value; }

protected:
    void Prepare(int layer);  // everything on it lies in that layer
    engine::Ref<engine::RenderTexture> Picture(std::string name, engine::Vector2 size);  // made at its first use
    void DestroyPicture();
    void SetShadowColor(engine::Color color);
    void TurnLight(bool isForStage, float seconds);  // the game's own, which shines here too
    void SetShowcaseCamera(const SkinShopCameraSettings& settings, bool instant);

    engine::SceneObject& Put(const engine::SceneObject& model, CardType type, engine::SceneObject& turntable);
    static void PoseCharacter(const Object& character);
    static bool PlayShowcaseAnimation(const Object& character);  // any, or none; false for one that can't

    engine::Ref<ShopItemsPreviewConfiguration> config;
    engine::Ref<engine::Camera> previewCam;
    Object container;
    std::vector<engine::Ref<engine::SpriteRenderer>> shadows;

private:
    int layer = 0;
    CardType previousCardType = CardType::Character;  // for which the camera was last posed
    bool isTouchingPreviewZone = false;
    engine::TweenHandle cameraMotion, lightMotion;
};

}  // namespace flumeway
