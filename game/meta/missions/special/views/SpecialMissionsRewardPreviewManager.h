// The stage on which the event's final reward stands.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/meta/shop/skins/ItemStage.h"

namespace flumeway {

class CardData;

// It is framed and lit by the same settings as the skin shop's stage.
class SpecialMissionsRewardPreviewConfiguration : public ShopItemsPreviewConfiguration {
    OBJECT_TYPE(SpecialMissionsRewardPreviewConfiguration, ShopItemsPreviewConfiguration)
};

class SpecialMissionsRewardPreviewManager : public SingletonMB<SpecialMissionsRewardPreviewManager>, public ItemStage {
    COMPONENT_TYPE(SpecialMissionsRewardPreviewManager, SingletonMB<SpecialMissionsRewardPreviewManager>)

public:
    using ItemStage::Object;

    void PreviewCardReward(const engine::Ref<CardData>& cardData,
                           bool showcaseEffect);  // nothing for one without a model
    void SetRewardView(bool value);               // the camera draws only then
    Object CurrentReward() const { return currentReward; }
    void ClearCurrentReward() { engine::Destroy(currentReward); }
    engine::Ref<engine::RenderTexture> GetCameraTargetTexture() {
        return Picture("Event reward", engine::Vector2::One() * float(textureSize));
    }

protected:
    void OnCreate() override;
    void OnDestroy() override { DestroyPicture(); }

private:
    void Init();
    engine::Routine PlayRandomAnimationSoon(Object character);

    int textureSize = 768;  // pixels each way
    int specialMissionsLayerMaskID = 21;
    Object rewardContent;         // shown with a reward
    Object characterSeat;         // characters are posed sitting
    Object rewardSpawnTransform;  // a turntable

    Object currentReward;
};

}  // namespace flumeway
