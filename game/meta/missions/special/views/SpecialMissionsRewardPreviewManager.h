// The stage on which the event's final reward stands, and a camera that draws it into the texture which its screen shows.
#pragma once

#include "engine/picture/Camera.h"
#include "engine/picture/Sprite.h"
#include "game/foundation/SingletonMB.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/meta/shop/skins/ShopItemsPreviewConfiguration.h"

namespace flumeway {

class CardData;

// It is framed and lit by the same settings as the skin shop's stage.
class SpecialMissionsRewardPreviewConfiguration : public ShopItemsPreviewConfiguration {
    OBJECT_TYPE(SpecialMissionsRewardPreviewConfiguration, ShopItemsPreviewConfiguration)
};

class SpecialMissionsRewardPreviewManager : public SingletonMB<SpecialMissionsRewardPreviewManager> {
    COMPONENT_TYPE(SpecialMissionsRewardPreviewManager, SingletonMB<SpecialMissionsRewardPreviewManager>)

public:
    using Object = engine::Ref<engine::SceneObject>;

    void PreviewCardReward(const engine::Ref<CardData>& cardData,
                           bool showcaseEffect);  // nothing for one without a model
    void SetRewardView(bool value);               // the camera draws only then
    Object CurrentReward() const { return currentReward; }
    void ClearCurrentReward() { engine::Destroy(currentReward); }
    engine::Ref<engine::RenderTexture> GetCameraTargetTexture();
    bool IsTouchingPreviewZone() const { return isTouchingPreviewZone; }
    void SetTouchingPreviewZone(bool value) { isTouchingPreviewZone = value; }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void Init();
    void TurnLight(engine::Vector3 degrees);
    void SetShowcaseCamera(const SkinShopCameraSettings& settings);
    void SetShadowColor(engine::Color color);
    void PoseCharacter();
    engine::Routine PlayRandomAnimationSoon(Object character);

    engine::Ref<SpecialMissionsRewardPreviewConfiguration> config;
    engine::Ref<engine::Camera> previewCam;
    int textureSize = 768;  // pixels each way
    int specialMissionsLayerMaskID = 21;
    Object container;
    Object rewardContent;         // shown with a reward
    Object characterSeat;         // characters are posed sitting
    Object rewardSpawnTransform;  // a turntable
    std::vector<engine::Ref<engine::SpriteRenderer>> shadows;

    Object currentReward;
    CardType previousCardType = CardType::Character;  // for which the camera was last posed
    bool isTouchingPreviewZone = false;
    engine::TweenHandle cameraMotion, lightMotion;
};

}  // namespace flumeway
