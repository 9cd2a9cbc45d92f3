#include "game/meta/shop/menu/MainMenuPreviewManager.h"

#include "engine/async/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/Ownership.h"
#include "game/foundation/FeatureManager.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/shop/transports/TransportLocationData.h"
#include "game/presentation/effects/UiShowcaseAnimatorUtility.h"
#include "game/presentation/world/Sea.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/HumanoidController.h"
#include "game/ui/animation/TransformTweenAnimation.h"

namespace flumeway {

using namespace engine;

FIELDS(FloatieOutlineShader, GameplayShader, MenuShader)
FIELDS(MainMenuPreviewManager, previewCam, mainMenuLayerMaskID, container, mainMenuContent, characterSpawnTransform,
       waveVisual, startingCharacter, startingFloatie, characterItemScale, characterFloatiePositionOffset,
       _characterLeanAngle, shadows, shadowColor, floatieOutlineShaders, mainMenuAnimations, floatieRockPitch,
       floatieRockRoll, floatieBobHeight, floatieWaveSpeed, floatieOrbitRadius, waveBobHeight, waveTiltPitch,
       waveTiltRoll, waveSpeed, idleMasterIntensity, idleMasterSpeed, idleBodySwayDegrees, idleBreatheDegrees,
       idleHipsBob, idleHeadStabilize, idleHeadLookDegrees, idleArmFlutterDegrees, idleNoiseAmount, idleLeftArmSpread,
       idleRightArmSpread, idleArmFlutterAxis, idleLeftHandRotation, idleRightHandRotation, outlineColor, outlineWidth,
       menuAmbientUp, menuAmbientDown, menuSheenColor, menuShadowColor, menuLightColor, menuRimColor,
       menuFloatieShadowColor, menuSunDir, menuRimDir, menuAmbientStrength, menuVibrance, menuSheen, menuSheenPower,
       menuWhiteRolloff, menuShadowStrength, menuShadeThreshold, menuShadeSoftness, menuRimStrength, menuRimPower,
       menuFloatieShadowStrength, menuFloatieShadowRadius, menuFloatieShadowSoftness)

void MainMenuPreviewManager::OnEnable() {
    Listen(EventBus::OnCountDownStart, &MainMenuPreviewManager::SetPlayView);
    Listen(EventBus::OnRevive, &MainMenuPreviewManager::SetPlayView);
}

void MainMenuPreviewManager::OnStart() {
    constexpr float WavesFromNearby = 0.1f;
    ApplyOutline();
    ApplyShading();
    if (mainMenuContent) {
        MakeSea(*mainMenuContent, 0, WavesFromNearby);
        mainMenuContent->SetLayerOfTree(mainMenuLayerMaskID);
    }
    if (container) container->SetActive(true);
    SetShadowColor(shadowColor);
    if (!currentCharacter) SetMainMenuView(false);
}

void MainMenuPreviewManager::SetMainMenuView(bool shown) {
    if (shown && container) container->SetActive(true);
    if (mainMenuContent) mainMenuContent->SetActive(shown);
    if (previewCam && previewCam->IsEnabled() != shown) previewCam->SetEnabled(shown);
    if (!shown) ClearSpawnedPreview();
}

void MainMenuPreviewManager::RestoreSelectedCardsPreview() { InitializeSelectedCard(CardType::Character); }
void MainMenuPreviewManager::InitializeSelectedCard(CardType type) {
    const Object model = type == CardType::Character ? SelectedModel(type) : nullptr;
    if (model) InitializeCharacter(model);
}

MainMenuPreviewManager::Object MainMenuPreviewManager::SelectedModel(CardType type) const {
    const Ref<CardManager> cards = CardManager::Registered();
    if (!cards) return type == CardType::Character ? startingCharacter : startingFloatie;
    return cards->GetSelectedModel(type);
}

void MainMenuPreviewManager::ClearSpawnedPreview() {
    floatieRest.reset();
    idleBones.reset();
    Destroy(currentFloatie ? currentFloatie : currentCharacter);  // the figure sits on its ring
    currentFloatie = currentCharacter = nullptr;
}

void MainMenuPreviewManager::InitializeCharacter(Object model) {
    ClearSpawnedPreview();
    const bool hasFloatie = TrySpawnFloatie();
    SceneObject& character = Copy(*model, hasFloatie ? currentFloatie.Get() : characterSpawnTransform.Get());
    currentCharacter = &character;
    const CharacterPose pose = hasFloatie ? ApplyCharacterPoseOnFloatie() : CharacterPose{.scale = characterItemScale};
    character.SetLocalPlace(pose.position, pose.rotation * Quaternion::Euler(_characterLeanAngle, 0, 0));
    character.SetLocalScale(Vector3::Zero());  // until it has its pose
    character.SetLayerOfTree(mainMenuLayerMaskID);
    if (const Ref<HumanoidController> humanoid = character.GetComponent<HumanoidController>()) {
        humanoid->isPlayer = true;
        humanoid->ApplyRootMotion(true);
        humanoid->ApplyNewMainMenuMaterial();
    }
    ApplyMenuMaterials(character);
    UiShowcaseAnimatorUtility::ApplyShowcaseIdleImmediate(UiShowcaseAnimatorUtility::ResolveAnimator(currentCharacter));
    UiShowcaseAnimatorUtility::RevealAfterPoseReady(currentCharacter, pose.scale);
    ResolveIdleBones(character);
    UiShowcaseAnimatorUtility::AnimateShowcaseSelection(character);
    StartRoutine(PlayRandomMenuAnimationWhenReady(currentCharacter));
}

bool MainMenuPreviewManager::TrySpawnFloatie() {
    const bool hasCards = FeatureManager::IsOn(&FeatureConfiguration::Cards);
    const Object model = hasCards ? SelectedModel(CardType::Floatie) : nullptr;
    if (!model) return false;
    SceneObject& floatie = Copy(*model, characterSpawnTransform.Get());
    currentFloatie = &floatie;
    TransformTweenAnimation::StripIdleShowcase(floatie);
    floatie.SetLayerOfTree(mainMenuLayerMaskID);
    ApplyMenuMaterials(floatie);
    if (const Ref<Animator> animator = floatie.FindBelow<Animator>(true)) animator->SetEnabled(false);
    return true;
}

// The two sit as they do in a race, where the floatie stands below the character.
MainMenuPreviewManager::CharacterPose MainMenuPreviewManager::ApplyCharacterPoseOnFloatie() {
    const Ref<TransportLocationData> locations = TransportLocationData::Registered();
    const TransportLocationInfo seat = locations ? locations->playerIngameBouyHumonoid : TransportLocationInfo();
    const Vector3 size = characterItemScale * seat._scale;
    const bool isPlaced = locations && size.x != 0 && size.y != 0 && size.z != 0;
    floatieRest = isPlaced ? Pose{characterItemScale * seat._position, Quaternion::Euler(seat._rotation)} : Pose{};
    currentFloatie->SetLocalPlace(floatieRest->position, floatieRest->rotation);
    currentFloatie->SetLocalScale(isPlaced ? size : Vector3::One());
    if (!isPlaced) return {characterFloatiePositionOffset, {}, characterItemScale};
    return {characterFloatiePositionOffset,
            floatieRest->rotation.Inverse(),
            {1 / seat._scale.x, 1 / seat._scale.y, 1 / seat._scale.z}};
}

void MainMenuPreviewManager::ApplyMenuMaterials(SceneObject& shown) {
    if (floatieOutlineShaders.empty()) return;
    for (const Ref<Renderer>& renderer : shown.FindAllBelow<Renderer>(true))
        for (Ref<Material>& material : renderer->materials) material = MenuMaterialOf(material);
}
Ref<Material> MainMenuPreviewManager::MenuMaterialOf(const Ref<Material>& material) {
    if (!material) return nullptr;
    Ref<Material>& known = floatieMenuMaterialCache[material.GetKey()];
    if (known) return known;
    const auto pair =
        std::ranges::find(floatieOutlineShaders, material->Shader(), &FloatieOutlineShader::GameplayShader);
    known = material;
    if (pair == floatieOutlineShaders.end()) return known;
    known = &OwnedBy(*this, Copy(*material));
    known->SetShader(pair->MenuShader);
    return known;
}

Routine MainMenuPreviewManager::PlayRandomMenuAnimationWhenReady(Object character) {
    co_await NextFrame();
    if (!character || character != currentCharacter) co_return;
    PlayRandomAnimation();
    UiShowcaseAnimatorUtility::ForceAnimatorEvaluate(UiShowcaseAnimatorUtility::ResolveAnimator(character));
}

void MainMenuPreviewManager::PlayRandomAnimation() {
    const Ref<HumanoidController> humanoid = currentCharacter->GetComponent<HumanoidController>();
    const Ref<Animator> animator = humanoid ? humanoid->animator : currentCharacter->GetComponent<Animator>();
    if (!animator || mainMenuAnimations.empty()) return;
    const std::string& name = mainMenuAnimations[size_t(Random::Range(0, int(mainMenuAnimations.size())))];
    if (animator->HasParameter(name, AnimatorParameterKind::Trigger)) animator->SetTrigger(name);
    else animator->Play(name);
}

void MainMenuPreviewManager::OnFrame() {
    constexpr float WAVE_PITCH_SPEED = 1.3f, WAVE_ROLL_SPEED = 1, WAVE_BOB_SPEED = 1.1f, WAVE_ROLL_PHASE = 0.8f;
    constexpr float FLOATIE_WAVE_SPEED = 1.6f, FLOATIE_BOB_RATIO = 0.7f;
    if (waveVisual && waveVisual->IsActiveInTree()) {
        if (!waveRest) waveRest = {waveVisual->LocalPosition(), waveVisual->LocalRotation()};
        const float t = float(Time::Now()) * waveSpeed;
        const Quaternion tilt = Quaternion::Euler(waveTiltPitch * Sin(t * WAVE_PITCH_SPEED), 0,
                                                  waveTiltRoll * Sin(t * WAVE_ROLL_SPEED + WAVE_ROLL_PHASE));
        waveVisual->SetLocalPlace(waveRest->position + Vector3{0, waveBobHeight * Sin(t * WAVE_BOB_SPEED), 0},
                                  waveRest->rotation * tilt);
    }
    if (!floatieRest || !currentFloatie) return;
    const float t = float(Time::Now()) * floatieWaveSpeed * FLOATIE_WAVE_SPEED;
    const Vector3 way{floatieOrbitRadius * Cos(t), floatieBobHeight * Sin(t * FLOATIE_BOB_RATIO),
                      floatieOrbitRadius * Sin(t)};
    currentFloatie->SetLocalPlace(
        floatieRest->position + way,
        floatieRest->rotation * Quaternion::Euler(floatieRockPitch * Sin(t), 0, floatieRockRoll * Cos(t)));
}

void MainMenuPreviewManager::SetShadowColor(Color color) {
    for (const Ref<Renderer>& shadow : shadows)
        if (shadow) shadow->Properties().SetColor("_Color", color);
}

void MainMenuPreviewManager::ApplyOutline() const {
    PropertyBlock& values = ShaderValues::Global();
    values.SetFloat("_MenuOutlineOverride", 1);
    values.SetColor("_MenuOutlineColor", outlineColor);
    values.SetFloat("_MenuOutlineWidth", outlineWidth);
}

void MainMenuPreviewManager::ApplyShading() const {
    PropertyBlock& values = ShaderValues::Global();
    values.SetFloat("_MenuShadingOverride", 1);
    for (const auto& [name, color] : {std::pair("_MenuAmbientUp", menuAmbientUp),
                                      {"_MenuAmbientDown", menuAmbientDown},
                                      {"_MenuSheenColor", menuSheenColor},
                                      {"_MenuShadowColor", menuShadowColor},
                                      {"_MenuLightColor", menuLightColor},
                                      {"_MenuRimColor", menuRimColor},
                                      {"_MenuFloatieShadowColor", menuFloatieShadowColor}})
        values.SetColor(name, color);
    for (const auto& [name, value] : {std::pair("_MenuAmbientStrength", menuAmbientStrength),
                                      {"_MenuVibrance", menuVibrance},
                                      {"_MenuSheen", menuSheen},
                                      {"_MenuSheenPower", menuSheenPower},
                                      {"_MenuWhiteRolloff", menuWhiteRolloff},
                                      {"_MenuShadowStrength", menuShadowStrength},
                                      {"_MenuShadeThreshold", menuShadeThreshold},
                                      {"_MenuShadeSoftness", menuShadeSoftness},
                                      {"_MenuRimStrength", menuRimStrength},
                                      {"_MenuRimPower", menuRimPower},
                                      {"_MenuFloatieShadowStrength", menuFloatieShadowStrength},
                                      {"_MenuFloatieShadowRadius", menuFloatieShadowRadius},
                                      {"_MenuFloatieShadowSoftness", menuFloatieShadowSoftness}})
        values.SetFloat(name, value);
    values.SetVector("_MenuSunDir", {menuSunDir.x, menuSunDir.y, menuSunDir.z, 0});
    values.SetVector("_MenuRimDir", {menuRimDir.x, menuRimDir.y, menuRimDir.z, 0});
}

}  // namespace flumeway
