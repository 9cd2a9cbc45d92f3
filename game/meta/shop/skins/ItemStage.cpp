#include "game/meta/shop/skins/ItemStage.h"

#include "engine/core/Random.h"
#include "game/presentation/effects/UiShowcaseAnimatorUtility.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/HumanoidController.h"
#include "game/ui/animation/TransformTweenAnimation.h"

namespace flumeway {

using namespace engine;

void ItemStage::Prepare(int ownLayer) {
    layer = ownLayer;
    container->SetLayerOfTree(layer);
    container->SetActive(true);
    SetShadowColor(config->mainMenuShadowColor);
}

Ref<RenderTexture> ItemStage::Picture(std::string name, Vector2 size) {
    if (!previewCam->target) previewCam->target = &RenderTexture::Create(std::move(name), int(size.x), int(size.y));
    return previewCam->target;
}

void ItemStage::DestroyPicture() {
    if (previewCam) Destroy(previewCam->target);
}

void ItemStage::SetShadowColor(Color color) {
    for (const Ref<SpriteRenderer>& shadow : shadows) shadow->color = color;
}

void ItemStage::TurnLight(bool isForStage, float seconds) {
    const Ref<GameManager> game = GameManager::Registered();
    const Object light = game ? game->_directionalLight : nullptr;
    lightMotion.Cancel();
    if (!light) return;
    const Vector3 degrees =
        isForStage ? config->directionalLightShopRotation : config->directionalLightGamePlayRotation;
    if (seconds <= 0) return light->SetLocalEuler(degrees);
    lightMotion = Tween(light->LocalRotation(), Quaternion::Euler(degrees), seconds,
                        [=](Quaternion turn) { light->SetLocalRotation(turn); })
                      .Ease(config->easeMode)
                      .Link(light)
                      .Start();
}

void ItemStage::SetShowcaseCamera(const SkinShopCameraSettings& settings, bool instant) {
    cameraMotion.Cancel();
    const Object camera = &previewCam->Owner();
    const Vector3 from = camera->LocalPosition(), to = settings.CameraPosition;
    const Quaternion fromTurn = camera->LocalRotation(), toTurn = Quaternion::Euler(settings.CameraRotation);
    const auto pose = [=](float t) {
        camera->SetLocalPlace(LerpUnclamped(from, to, t), SlerpUnclamped(fromTurn, toTurn, t));
    };
    if (instant) pose(1);
    else cameraMotion = Tween(0.0f, 1.0f, config->moveDuration, pose).Ease(config->easeMode).Link(camera).Start();
    if (std::exchange(previousCardType, settings.cardType) != settings.cardType && !instant)
        AudioLibrary::PlaySFX(config->cameraMovementSFX);
}

SceneObject& ItemStage::Put(const SceneObject& model, CardType type, SceneObject& turntable) {
    SceneObject& item = Copy(model, &turntable);
    TransformTweenAnimation::StripIdleShowcase(item);
    item.SetLocalPlace({}, {});
    item.SetLocalScale(config->GetSkinShopCameraSettings(type).ItemScale);
    item.SetLayerOfTree(layer);
    return item;
}

void ItemStage::PoseCharacter(const Object& character) {
    if (const Ref<HumanoidController> humanoid = character->GetComponent<HumanoidController>()) {
        humanoid->isPlayer = true;
        humanoid->ApplyRootMotion(true);
    }
    UiShowcaseAnimatorUtility::ApplyShowcaseIdleImmediate(UiShowcaseAnimatorUtility::ResolveAnimator(character));
}

bool ItemStage::PlayShowcaseAnimation(const Object& character) {
    const Ref<HumanoidController> humanoid = character ? character->GetComponent<HumanoidController>() : nullptr;
    if (!humanoid) return false;
    const int lot = Random::Range(0, 100);
    if (lot < 30) humanoid->PowerAnimation();
    else if (lot < 60) humanoid->SpeedAnimation();
    else if (lot < 80) humanoid->PassiveIncomeAnimation();
    return true;
}

}  // namespace flumeway
