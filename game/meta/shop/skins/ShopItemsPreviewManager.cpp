/*
 * Keeps one character, one floatie and one glider on their turntables and decides when the preview
 * camera draws them. SetShopView switches scenery, light and camera; the Initialize methods
 * replace the items through Spawn; SetFocus chooses the camera pose and the turntable that a drag
 * may turn. A character takes a longer way than the others: it stays hidden until RevealCharacter
 * has evaluated its pose. isShopView and isPosingCharacter together decide whether the camera
 * draws, so a change to either must be followed by SetCameraRendering.
 */
#include "game/meta/shop/skins/ShopItemsPreviewManager.h"

#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/views/CardViewParts.h"
#include "game/meta/shop/skins/RotateWithMouse.h"
#include "game/meta/shop/transports/Transports.h"
#include "game/presentation/effects/UiShowcaseAnimatorUtility.h"
#include "game/presentation/world/Sea.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"

namespace flumeway {

using namespace engine;

FIELDS(ShopItemsPreviewManager, config, previewCam, pictureSize, shopLayerMaskID, container, shopContent,
       characterSpawnTransform, floatieSpawnTransform, gliderSpawnTransform, gliderShadowTransform, shadows)

void ShopItemsPreviewManager::OnEnable() {
    for (auto* const event : {&EventBus::OnCountDownStart, &EventBus::OnRevive, &GameManager::onMainMenuExited})
        Listen(*event, &ShopItemsPreviewManager::ClearMainMenuPreviewForGameplay);
    for (auto* const event : {&EventBus::OnMainMenuShow, &EventBus::OnReadyToRace})
        Listen(*event, &ShopItemsPreviewManager::Init);
}

void ShopItemsPreviewManager::OnStart() {
    constexpr float WavesFromNearby = 0.1f;
    MakeSea(*shopContent, 0, WavesFromNearby);
    Prepare(shopLayerMaskID);
    // Read once, before the hover changes it. Each step of the hover scales this stored value, so
    // the shadow doesn't shrink further with every restart.
    gliderShadowOriginalScale = gliderShadowTransform->LocalScale();
    SetShowcaseCamera(config->GetSkinShopCameraSettings(currentCardType), true);
    SetCameraRendering();
}

// Puts the stage into its main menu state, both on the events and when the shop view ends. All
// turntables are locked and turned back at once, so the shop needs a SetFocus before a drag works
// again.
void ShopItemsPreviewManager::Init() {
    SetTouchingPreviewZone(false);
    for (const CardType type : ItemCardTypes)
        SpawnPoint(type).GetComponent<RotateWithMouse>()->SetTurnable(false, true);
    SetShadowColor(config->mainMenuShadowColor);
}

void ShopItemsPreviewManager::ClearMainMenuPreviewForGameplay() {
    // The reveal is stopped before its character is destroyed, which also lifts the pause of the
    // camera.
    EndCharacterReveal();
    for (const Object& item : {currentFloatie, currentGlider, currentCharacter}) Destroy(item);
}

// Not a mere question: outside the main menu it also empties the stage, so a refused Initialize
// call leaves no older items standing.
bool ShopItemsPreviewManager::MayHoldItems() {
    if (!GameManager::IsMainMenuActive()) ClearMainMenuPreviewForGameplay();
    return GameManager::IsMainMenuActive();
}

// The picture.

void ShopItemsPreviewManager::SetCameraRendering() {
    if (isShopView) GetCameraTargetTexture();  // without it the camera would draw on the screen
    // Both flags count: with the shop open and a character still being posed, the camera is off,
    // and EndCharacterReveal brings it back.
    previewCam->SetEnabled(isShopView && !isPosingCharacter);
}

void ShopItemsPreviewManager::SetShopView(bool value) {
    isShopView = value;
    shopContent->SetActive(value);
    SetCameraRendering();
    TurnLight(value, 0);
    // Init comes last, so that leaving the shop ends with locked turntables and the main menu's
    // shadow color, whatever SetFocus had set.
    if (!value) Init();
}

void ShopItemsPreviewManager::SetFocus(CardType cardType, bool instantCamera) {
    SetShadowColor(config->shopPreviewShadowColor);
    const SkinShopCameraSettings& pose = config->GetSkinShopCameraSettings(cardType);
    // The same type without a snap needs no new camera motion; a snap is carried out even for the
    // type already looked at.
    if (cardType != currentCardType || instantCamera) SetShowcaseCamera(pose, instantCamera);
    for (const CardType type : ItemCardTypes)  // also without a glide: leaving the shop has locked them all
        SpawnPoint(type).GetComponent<RotateWithMouse>()->SetTurnable(type == pose.cardType, false);
    SetGliderIdleAnimation(cardType != CardType::Glider);
    currentCardType = cardType;
}

// The items.

SceneObject& ShopItemsPreviewManager::SpawnPoint(CardType type) const {
    return type == CardType::Character ? *characterSpawnTransform
           : type == CardType::Floatie ? *floatieSpawnTransform
                                       : *gliderSpawnTransform;
}

SceneObject& ShopItemsPreviewManager::Spawn(const SceneObject& model, CardType type) {
    SceneObject& item = Put(model, type, SpawnPoint(type));
    // Cancels a spin left over from the item before and eases the turntable back, so that the new
    // item comes to face the front.
    SpawnPoint(type).GetComponent<RotateWithMouse>()->ResetRotation(false);
    return item;
}

void ShopItemsPreviewManager::InitializeCharacter(const SceneObject& skin, bool showcaseEffect) {
    if (!MayHoldItems()) return;
    // Must come before isPosingCharacter is set, since it clears that flag. It also stops an
    // earlier reveal, which would otherwise go on with the new character before its pose is ready.
    EndCharacterReveal();
    Destroy(currentCharacter);
    isPosingCharacter = true;
    SetCameraRendering();
    currentCharacter = &Spawn(skin, CardType::Character);
    // Zero scale and disabled renderers hide the character until RevealCharacter enables them and
    // hands over the configured scale.
    currentCharacter->SetLocalScale(Vector3::Zero());
    UiShowcaseAnimatorUtility::SetSkinnedMeshRenderersEnabled(currentCharacter, false);
    PoseCharacter(currentCharacter);
    _characterPreviewSpawnRoutine = StartRoutine(RevealCharacter(showcaseEffect));
}

Routine ShopItemsPreviewManager::RevealCharacter(bool showcaseEffect) {
    constexpr int PREVIEW_POSE_END_OF_FRAME_WAITS = 2;
    co_await NextFrame();
    const Ref<Animator> animator = UiShowcaseAnimatorUtility::ResolveAnimator(currentCharacter);
    UiShowcaseAnimatorUtility::ApplyShowcaseIdleImmediate(animator);
    // The animator is evaluated before each of the two waits. The character may be destroyed
    // during a wait, so it is tested before each round and once more after the loop.
    for (int i = 0; i < PREVIEW_POSE_END_OF_FRAME_WAITS && currentCharacter; ++i) {
        UiShowcaseAnimatorUtility::ForceAnimatorEvaluate(animator);
        co_await EndOfFrame();
    }
    if (currentCharacter) {
        UiShowcaseAnimatorUtility::SetSkinnedMeshRenderersEnabled(currentCharacter, true);
        UiShowcaseAnimatorUtility::RevealAfterPoseReady(
            currentCharacter, config->GetSkinShopCameraSettings(CardType::Character).ItemScale);
        if (showcaseEffect) UiShowcaseAnimatorUtility::AnimateShowcaseSelection(*currentCharacter);
    }
    // Reached even if the character has gone meanwhile; otherwise isPosingCharacter would stay set
    // and keep the camera off.
    EndCharacterReveal();
}

void ShopItemsPreviewManager::EndCharacterReveal() {
    _characterPreviewSpawnRoutine.Stop();
    isPosingCharacter = false;
    SetCameraRendering();
}

ShopItemsPreviewManager::Object ShopItemsPreviewManager::SpawnTransport(const SceneObject& model, CardType type) {
    SceneObject& item = Spawn(model, type);
    // A model without this component is shown as it is.
    if (const Ref<TransportModel> transport = item.GetComponent<TransportModel>()) transport->EnableModel(true);
    UiShowcaseAnimatorUtility::AnimateShowcaseSelection(item);
    return &item;
}

void ShopItemsPreviewManager::InitializeFloatie(const SceneObject& floatie) {
    if (!MayHoldItems()) return;
    Destroy(currentFloatie);
    currentFloatie = SpawnTransport(floatie, CardType::Floatie);
}

void ShopItemsPreviewManager::InitializeGlider(const SceneObject& glider) {
    if (!MayHoldItems()) return;
    Destroy(currentGlider);
    currentGlider = SpawnTransport(glider, CardType::Glider);
    // Passing true only permits the hover: it still doesn't start while the glider is the type
    // looked at.
    SetGliderIdleAnimation(true);
}

void ShopItemsPreviewManager::SetGliderIdleAnimation(bool value) {
    constexpr float Rise = 0.2f, ShadowShare = 0.65f, Seconds = 2;
    if (!currentGlider) return;
    // The old motion ends before the new one starts, or two tweens would move the same glider.
    // hover(0) then sets glider and shadow to rest, which is also how they stay if no tween
    // follows.
    _previewMotions.Kill();
    // The shadow shrinks as the glider rises: at t = 0.5 the glider is 0.1 up and the shadow has 1
    // - 0.35 * 0.5 = 0.825 of its size, at t = 1 it is 0.2 and 0.65.
    const auto hover = [this](float t) {
        currentGlider->SetLocalPosition({0, Rise * t, 0});
        gliderShadowTransform->SetLocalScale(gliderShadowOriginalScale * Lerp(1.0f, float(ShadowShare), t));
    };
    hover(0);
    if (value && currentCardType != CardType::Glider)
        _previewMotions.Track(Tween(0.0f, 1.0f, Seconds, hover)
                                  .Ease(Ease::InOutSine)
                                  .Loops(-1, LoopType::Yoyo)
                                  .Link(currentGlider)
                                  .Start());
}

void ShopItemsPreviewManager::Show(CardType type, const SceneObject& model, bool showcaseEffect) {
    if (type == CardType::Character) InitializeCharacter(model, showcaseEffect);
    else if (type == CardType::Floatie) InitializeFloatie(model);
    else if (type == CardType::Glider) InitializeGlider(model);
}

void ShopItemsPreviewManager::PreviewCard(const Ref<CardData>& cardData, bool showcaseEffect) {
    const Object model = cardData ? CardManager::Instance()->GetModel(cardData->Id()) : nullptr;
    // A card without a model changes nothing, neither the item on the stage nor the focus.
    if (!model) return;
    Show(cardData->Type(), *model, showcaseEffect);
    SetFocus(cardData->Type(), false);
}

// A type with no selected model is passed over, so what stands on its turntable stays. The focus
// is set after the items, once for all three.
void ShopItemsPreviewManager::RestoreSelectedCardsPreview(CardType focusType, bool instantCamera) {
    for (const CardType type : ItemCardTypes)
        if (const Object model = CardManager::Instance()->GetSelectedModel(type)) Show(type, *model, false);
    SetFocus(focusType, instantCamera);
}

void ShopItemsPreviewManager::HideShowcaseProps() {
    ShowPart(currentFloatie, false);
    ShowPart(currentGlider, false);
    for (const Ref<SpriteRenderer>& shadow : shadows) shadow->SetEnabled(false);
}

// Moves the turntables and not the items. The hover writes the glider's own local position, so it
// doesn't undo what is set here.
void ShopItemsPreviewManager::SetSpawnPositions(Vector3 character, Vector3 floatie, Vector3 glider) {
    characterSpawnTransform->SetLocalPosition(character);
    floatieSpawnTransform->SetLocalPosition(floatie);
    gliderSpawnTransform->SetLocalPosition(glider);
}

}  // namespace flumeway
