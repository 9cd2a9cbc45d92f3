#include "game/meta/missions/special/views/SpecialMissionsRewardPreviewManager.h"

#include "engine/core/Random.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/shop/skins/RotateWithMouse.h"
#include "game/meta/shop/transports/Transports.h"
#include "game/presentation/effects/UiShowcaseAnimatorUtility.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/HumanoidController.h"
#include "game/ui/animation/TransformTweenAnimation.h"

namespace flumeway {

using namespace engine;

FIELDS(SpecialMissionsRewardPreviewConfiguration)
FIELDS(SpecialMissionsRewardPreviewManager, config, previewCam, textureSize, specialMissionsLayerMaskID, container,
       rewardContent, characterSeat, rewardSpawnTransform, shadows)

void SpecialMissionsRewardPreviewManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    container->SetLayerOfTree(specialMissionsLayerMaskID);
    container->SetActive(true);
    SetShadowColor(config->mainMenuShadowColor);
    previewCam->SetEnabled(false);
    for (auto* const event : {&EventBus::OnCountDownStart, &EventBus::OnRevive})
        event->Add(this, &SpecialMissionsRewardPreviewManager::ClearCurrentReward);
    for (auto* const event : {&EventBus::OnMainMenuShow, &EventBus::OnReadyToRace})
        event->AddOwned(this, [this] {
            if (!previewCam->IsEnabled()) Init();
        });
}

void SpecialMissionsRewardPreviewManager::OnDestroy() {
    if (previewCam) Destroy(previewCam->target);
}

void SpecialMissionsRewardPreviewManager::Init() {
    isTouchingPreviewZone = false;
    rewardSpawnTransform->GetComponent<RotateWithMouse>()->SetTurnable(false, true);
    SetShadowColor(config->mainMenuShadowColor);
}

Ref<RenderTexture> SpecialMissionsRewardPreviewManager::GetCameraTargetTexture() {
    if (!previewCam->target) previewCam->target = &RenderTexture::Create("Event reward", textureSize, textureSize);
    return previewCam->target;
}

void SpecialMissionsRewardPreviewManager::SetRewardView(bool value) {
    if (value) GetCameraTargetTexture();  // without it the camera would draw on the screen
    rewardContent->SetActive(value);
    previewCam->SetEnabled(value);
    TurnLight(value ? config->directionalLightShopRotation : config->directionalLightGamePlayRotation);
    if (!value) Init();
}

void SpecialMissionsRewardPreviewManager::TurnLight(Vector3 degrees) {
    const Ref<GameManager> game = GameManager::Registered();
    const Object light = game ? game->_directionalLight : nullptr;
    lightMotion.Cancel();
    if (!light) return;
    lightMotion = Tween(light->LocalRotation(), Quaternion::Euler(degrees), config->lightTransitionDuration,
                        [=](Quaternion turn) { light->SetLocalRotation(turn); })
                      .Ease(config->easeMode)
                      .Link(light)
                      .Start();
}

void SpecialMissionsRewardPreviewManager::SetShadowColor(Color color) {
    for (const Ref<SpriteRenderer>& shadow : shadows) shadow->color = color;
}

void SpecialMissionsRewardPreviewManager::SetShowcaseCamera(const SkinShopCameraSettings& settings) {
    const Object camera = &previewCam->Owner();
    const auto pose = [=, from = camera->LocalPosition(), fromTurn = camera->LocalRotation()](float t) {
        camera->SetLocalPlace(LerpUnclamped(from, settings.CameraPosition, t),
                              SlerpUnclamped(fromTurn, Quaternion::Euler(settings.CameraRotation), t));
    };
    cameraMotion.Cancel();
    cameraMotion = Tween(0.0f, 1.0f, config->moveDuration, pose).Ease(config->easeMode).Link(camera).Start();
    if (std::exchange(previousCardType, settings.cardType) != settings.cardType)
        AudioLibrary::PlaySFX(config->cameraMovementSFX);
}

void SpecialMissionsRewardPreviewManager::PreviewCardReward(const Ref<CardData>& cardData, bool showcaseEffect) {
    const Object model = cardData ? CardManager::Instance()->GetModel(cardData->Id()) : nullptr;
    if (!model) return;
    const CardType type = cardData->Type();
    const SkinShopCameraSettings& framing = config->GetSkinShopCameraSettings(type);
    SetRewardView(true);
    SetShadowColor(config->shopPreviewShadowColor);
    SetShowcaseCamera(framing);
    characterSeat->SetActive(type == CardType::Character);

    ClearCurrentReward();
    currentReward = &Copy(*model, rewardSpawnTransform.Get());
    TransformTweenAnimation::StripIdleShowcase(*currentReward);
    currentReward->SetLocalPlace({}, {});
    currentReward->SetLocalScale(framing.ItemScale);
    currentReward->SetLayerOfTree(specialMissionsLayerMaskID);
    if (type == CardType::Character) PoseCharacter();
    else if (const Ref<TransportModel> transport = currentReward->GetComponent<TransportModel>())
        transport->EnableModel(true);
    if (showcaseEffect && type != CardType::Glider) UiShowcaseAnimatorUtility::AnimateShowcaseSelection(*currentReward);

    const Ref<RotateWithMouse> turntable = rewardSpawnTransform->GetComponent<RotateWithMouse>();
    turntable->SetTurnable(type == CardType::Character, false);
    turntable->ResetRotation(false);
}

void SpecialMissionsRewardPreviewManager::PoseCharacter() {
    if (const Ref<HumanoidController> humanoid = currentReward->GetComponent<HumanoidController>()) {
        humanoid->isPlayer = true;
        humanoid->ApplyRootMotion(true);
    }
    UiShowcaseAnimatorUtility::ApplyShowcaseIdleImmediate(UiShowcaseAnimatorUtility::ResolveAnimator(currentReward));
    StartRoutine(PlayRandomAnimationSoon(currentReward));
}

Routine SpecialMissionsRewardPreviewManager::PlayRandomAnimationSoon(Object character) {
    co_await NextFrame();
    const Ref<HumanoidController> humanoid = character ? character->GetComponent<HumanoidController>() : nullptr;
    if (!humanoid) co_return;
    const int lot = Random::Range(0, 100);
    if (lot < 30) humanoid->PowerAnimation();
    else if (lot < 60) humanoid->SpeedAnimation();
    else if (lot < 80) humanoid->PassiveIncomeAnimation();
    UiShowcaseAnimatorUtility::ForceAnimatorEvaluate(UiShowcaseAnimatorUtility::ResolveAnimator(character));
}

}  // namespace flumeway
