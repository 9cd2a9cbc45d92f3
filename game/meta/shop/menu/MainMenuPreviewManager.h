// The figure on the main menu: the player's character on its ring, on a sea of its own that a camera of its own draws.
// The ring rocks on the waves; on top of its animation the figure breathes, sways and looks about. A race's start
// clears it away.
#pragma once

#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "game/foundation/SingletonMB.h"

#include <array>

namespace flumeway {

enum class CardType;

// What a figure and its ring are drawn with in a race, and on the menu.
struct FloatieOutlineShader {
    std::string GameplayShader, MenuShader;
    static const engine::FieldTable& Fields();
};

class MainMenuPreviewManager : public SingletonMB<MainMenuPreviewManager> {
    COMPONENT_TYPE(MainMenuPreviewManager, SingletonMB<MainMenuPreviewManager>)

public:
    using Object = engine::Ref<engine::SceneObject>;

    void SetMainMenuView(bool shown);
    void RestoreSelectedCardsPreview();
    void InitializeSelectedCard(CardType type);  // only characters are shown
    void InitializeCharacter(Object model);      // a template
    void SetPlayView() { ClearSpawnedPreview(); }
    Object CurrentCharacter() const { return currentCharacter; }
    Object CurrentFloatie() const { return currentFloatie; }
    void SetShadowColor(engine::Color color);

    // What is added to a bone's turn, in degrees; `cycle` runs from 0 to 1.
    engine::Vector3 IdleOffsetFor(int bone, float cycle) const;

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    struct Pose {
        engine::Vector3 position;
        engine::Quaternion rotation;
    };
    struct CharacterPose {
        engine::Vector3 position;
        engine::Quaternion rotation;
        engine::Vector3 scale;
    };
    CharacterPose ApplyCharacterPoseOnFloatie();
    void ClearSpawnedPreview();
    Object SelectedModel(CardType type) const;
    bool TrySpawnFloatie();
    void ApplyMenuMaterials(engine::SceneObject& shown);
    engine::Ref<engine::Material> MenuMaterialOf(const engine::Ref<engine::Material>& material);
    engine::Routine PlayRandomMenuAnimationWhenReady(Object character);
    void PlayRandomAnimation();
    void ResolveIdleBones(engine::SceneObject& root);
    void ApplyOutline() const;
    void ApplyShading() const;

    // The stage.
    engine::Ref<engine::Camera> previewCam;
    int mainMenuLayerMaskID = 22;
    Object container, mainMenuContent, characterSpawnTransform, waveVisual;
    Object startingCharacter, startingFloatie;  // templates, of players without cards
    engine::Vector3 characterItemScale{0.35f, 0.35f, 0.35f}, characterFloatiePositionOffset;
    float _characterLeanAngle = 0;  // degrees forwards
    std::vector<engine::Ref<engine::Renderer>> shadows;
    engine::Color shadowColor{0.2f, 0.2f, 0.2f, 80.0f / 255};
    std::vector<FloatieOutlineShader> floatieOutlineShaders;
    std::vector<std::string> mainMenuAnimations{"upgradePower", "upgradeSpeed", "UpgradeIncome"};

    // The waves: degrees, metres and speeds.
    float floatieRockPitch = 3.5f, floatieRockRoll = 5, floatieBobHeight = 0.02f, floatieWaveSpeed = 1,
          floatieOrbitRadius = 0.05f;
    float waveBobHeight = 0.03f, waveTiltPitch = 2, waveTiltRoll = 2, waveSpeed = 1;

    // The figure's idle motion: degrees, unless they are shares.
    float idleMasterIntensity = 1, idleMasterSpeed = 1, idleBodySwayDegrees = 2.5f, idleBreatheDegrees = 1.5f;
    float idleHipsBob = 0;           // metres
    float idleHeadStabilize = 0.6f;  // how much the head holds against the body
    float idleHeadLookDegrees = 4, idleArmFlutterDegrees = 3, idleNoiseAmount = 1;
    engine::Vector3 idleLeftArmSpread, idleRightArmSpread, idleArmFlutterAxis{1, 0, 0.3f};
    engine::Vector3 idleLeftHandRotation, idleRightHandRotation;

    // What the menu's shaders see.
    engine::Color outlineColor = engine::Color::White();
    float outlineWidth = 0.001f;
    engine::Color menuAmbientUp{0.35f, 0.33f, 0.28f}, menuAmbientDown{0.1f, 0.22f, 0.26f},
        menuSheenColor{1, 0.95f, 0.85f};
    engine::Color menuShadowColor{0.5f, 0.55f, 0.78f}, menuLightColor{1.1f, 1.05f, 0.95f},
        menuRimColor{0.55f, 0.85f, 1};
    engine::Color menuFloatieShadowColor{0.5f, 0.55f, 0.78f};
    engine::Vector3 menuSunDir{0.2f, 1, 0.1f}, menuRimDir{0, -1, 0};
    float menuAmbientStrength = 1, menuVibrance = 0.25f, menuSheen = 0.3f, menuSheenPower = 4, menuWhiteRolloff = 0.5f;
    float menuShadowStrength = 1, menuShadeThreshold = 0.5f, menuShadeSoftness = 0.25f, menuRimStrength = 0.6f,
          menuRimPower = 3;
    float menuFloatieShadowStrength = 0.4f, menuFloatieShadowRadius = 0.5f, menuFloatieShadowSoftness = 0.6f;

    static constexpr int BoneCount = 11;
    std::optional<std::array<Object, BoneCount>> idleBones;
    Object currentCharacter, currentFloatie;
    std::optional<Pose> floatieRest, waveRest;
    std::map<engine::Ref<engine::Material>::Key, engine::Ref<engine::Material>> floatieMenuMaterialCache;
};

}  // namespace flumeway
