// Puts a race's time of day into force: the sun's colour, the sky, and what the finish island shows then. The debug
// menu may force a time of day, or show any sky, until the next main menu.
//
// A world's sky is an EnvironmentAsset below content/environments: it brings the light, the fog and the sea's colours
// along.
#pragma once

#include "engine/picture/Environment.h"
#include "game/presentation/world/EnvironmentVisuals.h"

namespace flumeway {

struct RenderSky {
    using Sky = engine::Ref<engine::EnvironmentAsset>;
    static std::string AssetAddress(const std::string& address) { return "environments/" + address; }
    static Sky Find(const std::string& address);  // none where there is no such sky
    static Sky Current();
    static void Show(const Sky& sky);  // the sea keeps its height, and a world's island its fog
};

class EnvironmentVisualManager : public engine::Component {
    COMPONENT_TYPE(EnvironmentVisualManager, engine::Component)

public:
    using Profile = EEnvironmentVisualProfile;
    using Sky = RenderSky::Sky;
    static constexpr const char* CRASH_REPORTING_KEY = "env_visual_profile";
    static constexpr const char* DEFAULT_SKYBOX_ADDRESS_LABEL = "world_default";
    static constexpr const char* EFFECTS_CHILD_NAME = "Effects";  // of the finish island, at sunset and at night
    static constexpr float DEFAULT_INTENSITY = 1;
    engine::Ref<EnvironmentVisualProfileLibrary> _library;
    engine::Ref<engine::Light> _mainLight;

    static engine::Ref<EnvironmentVisualManager> Instance() { return Registered(); }
    static engine::Ref<EnvironmentVisualManager> Registered();  // none outside the game's scene

    void NotifyWorldEnvironmentReady(const std::string& worldBaseSkyboxAddress);  // its sky stands
    void NotifyFinishEnvironmentReady() { ShowFinishEffects(); }

    void SetDebugProfile(Profile profile);
    void ClearDebugOverride();
    void SetPreviewSkybox(const Sky& skybox, const std::string& address, bool isTreatmentPreview);
    bool TrySaveMainLight(Profile profile);

    const EnvironmentVisualProfileSettings& GetActiveSettings() { return ResolveSettings(activeProfile); }
    const EnvironmentVisualProfileSettings& ResolveSettings(
        Profile profile);  // the light as it was where none is authored
    Profile ActiveProfile() const { return activeProfile; }
    const std::string& ActiveSkyboxAddress() const { return activeSkyboxAddress; }
    const std::string& BaseSkyboxAddress() const { return baseSkyboxAddress; }
    bool HasDebugOverride() const { return _hasDebugOverride; }
    bool HasMainLight() const { return bool(_mainLight); }
    engine::Color LiveMainLightColor() const { return _mainLight ? _mainLight->color : engine::Color::White(); }
    float LiveMainLightIntensity() const { return _mainLight ? _mainLight->intensity : DEFAULT_INTENSITY; }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void MainMenuReady(int session);
    void MainMenuExited();
    Profile EffectiveProfile() const;
    void ApplyProfile(Profile profile);
    void ApplyLighting(Profile profile);
    void CaptureLight();
    void ShowFinishEffects() const;
    bool IsTreatmentSkyboxLoaded() const;

    Profile activeProfile = Profile::LEGACY, _debugProfile = Profile::LEGACY;
    std::string activeSkyboxAddress, baseSkyboxAddress, _previewSkyboxAddress;
    EnvironmentVisualProfileSettings _legacyDefaults;  // the light as authored
    Sky _skyboxSource, _previewSkybox, _worldSkybox;
    bool _hasDebugOverride = false, _hasWrittenLighting = false, _isTreatmentPreview = false;
};

}  // namespace flumeway
