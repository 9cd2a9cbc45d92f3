// The skin shop's stage: a character, a floatie and a glider. It holds items only while the main menu is active.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/shop/skins/ItemStage.h"

namespace flumeway {

class ShopItemsPreviewManager : public SingletonMB<ShopItemsPreviewManager>, public ItemStage {
    COMPONENT_TYPE(ShopItemsPreviewManager, SingletonMB<ShopItemsPreviewManager>)

public:
    using ItemStage::Object;

    const ShopItemsPreviewConfiguration& Config() const { return *config; }
    Object CurrentCharacter() const { return currentCharacter; }
    Object CurrentFloatie() const { return currentFloatie; }
    Object CurrentGlider() const { return currentGlider; }

    // Each takes a template, and takes the place of the item before. Floaties and gliders always pop up.
    void InitializeCharacter(const engine::SceneObject& skin, bool showcaseEffect);  // shows two frames later, posed
    void InitializeFloatie(const engine::SceneObject& floatie);
    void InitializeGlider(const engine::SceneObject& glider);
    void PreviewCard(const engine::Ref<CardData>& cardData, bool showcaseEffect);
    void RestoreSelectedCardsPreview(CardType focusType, bool instantCamera);

    void SetShopView(bool value);                          // the camera draws only then
    void SetFocus(CardType cardType, bool instantCamera);  // what is looked at, and turned by a drag
    engine::Ref<engine::RenderTexture> GetCameraTargetTexture() { return Picture("Skin shop", pictureSize); }

    void PlayRandomAnimation() { PlayShowcaseAnimation(currentCharacter); }
    void HideShowcaseProps();
    void SetSpawnPositions(engine::Vector3 character, engine::Vector3 floatie, engine::Vector3 glider);

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnDestroy() override { DestroyPicture(); }

private:
    void Init();
    void ClearMainMenuPreviewForGameplay();
    bool MayHoldItems();  // clears the stage where not
    void Show(CardType type, const engine::SceneObject& model, bool showcaseEffect);
    engine::SceneObject& Spawn(const engine::SceneObject& model, CardType type);
    Object SpawnTransport(const engine::SceneObject& model, CardType type);
    engine::SceneObject& SpawnPoint(CardType type) const;
    engine::Routine RevealCharacter(bool showcaseEffect);
    void EndCharacterReveal();
    void SetCameraRendering();
    void SetGliderIdleAnimation(bool value);

    engine::Vector2 pictureSize{1600, 900};  // pixels of its texture
    int shopLayerMaskID = 15;
    Object shopContent;  // the scenery
    Object characterSpawnTransform, floatieSpawnTransform, gliderSpawnTransform, gliderShadowTransform;

    Object currentCharacter, currentFloatie, currentGlider;
    CardType currentCardType = CardType::Character;
    bool isShopView = false;
    bool isPosingCharacter = false;  // the camera keeps its last picture meanwhile
    engine::Vector3 gliderShadowOriginalScale;
    engine::RoutineHandle _characterPreviewSpawnRoutine;
    MotionGroup _previewMotions;
};

}  // namespace flumeway
