#include "game/meta/missions/special/views/SpecialMissionsRewardPreviewManager.h"

#include "game/meta/cards/CardManager.h"
#include "game/meta/shop/skins/RotateWithMouse.h"
#include "game/meta/shop/transports/Transports.h"
#include "game/presentation/effects/UiShowcaseAnimatorUtility.h"
#include "game/race/flow/EventBus.h"

namespace flumeway {

using namespace engine;

FIELDS(SpecialMissionsRewardPreviewConfiguration)
FIELDS(SpecialMissionsRewardPreviewManager, config, previewCam, textureSize, specialMissionsLayerMaskID, container,
       rewardContent, characterSeat, rewardSpawnTransform, shadows)

void SpecialMissionsRewardPreviewManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    Prepare(specialMissionsLayerMaskID);
    previewCam->SetEnabled(false);
    for (auto* const event : {&EventBus::OnCountDownStart, &EventBus::OnRevive})
        event->Add(this, &SpecialMissionsRewardPreviewManager::ClearCurrentReward);
    for (auto* const event : {&EventBus::OnMainMenuShow, &EventBus::OnReadyToRace})
        event->AddOwned(this, [this] {
            if (!previewCam->IsEnabled()) Init();
        });
}

void SpecialMissionsRewardPreviewManager::Init() {
    SetTouchingPreviewZone(false);
    rewardSpawnTransform->GetComponent<RotateWithMouse>()->SetTurnable(false, true);
    SetShadowColor(config->mainMenuShadowColor);
}

void SpecialMissionsRewardPreviewManager::SetRewardView(bool value) {
    if (value) GetCameraTargetTexture();  // without it the camera would draw on the screen
    rewardContent->SetActive(value);
    previewCam->SetEnabled(value);
    TurnLight(value, config->lightTransitionDuration);
    if (!value) Init();
}

void SpecialMissionsRewardPreviewManager::PreviewCardReward(const Ref<CardData>& cardData, bool showcaseEffect) {
    const Object model = cardData ? CardManager::Instance()->GetModel(cardData->Id()) : nullptr;
    if (!model) return;
    const CardType type = cardData->Type();
    SetRewardView(true);
    SetShadowColor(config->shopPreviewShadowColor);
    SetShowcaseCamera(config->GetSkinShopCameraSettings(type), false);
    characterSeat->SetActive(type == CardType::Character);

    ClearCurrentReward();
    currentReward = &Put(*model, type, *rewardSpawnTransform);
    if (type == CardType::Character) {
        PoseCharacter(currentReward);
        StartRoutine(PlayRandomAnimationSoon(currentReward));
    } else if (const Ref<TransportModel> transport = currentReward->GetComponent<TransportModel>()) {
        transport->EnableModel(true);
    }
    if (showcaseEffect && type != CardType::Glider) UiShowcaseAnimatorUtility::AnimateShowcaseSelection(*currentReward);

    const Ref<RotateWithMouse> turntable = rewardSpawnTransform->GetComponent<RotateWithMouse>();
    turntable->SetTurnable(type == CardType::Character, false);
    turntable->ResetRotation(false);
}

Routine SpecialMissionsRewardPreviewManager::PlayRandomAnimationSoon(Object character) {
    co_await NextFrame();
    if (PlayShowcaseAnimation(character))
        UiShowcaseAnimatorUtility::ForceAnimatorEvaluate(UiShowcaseAnimatorUtility::ResolveAnimator(character));
}

}  // namespace flumeway
