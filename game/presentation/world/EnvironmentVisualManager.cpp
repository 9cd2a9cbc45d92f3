/*
 * Applies a visual profile to the main light, the sky, the finish island's effects and the crash
 * report data. World loading, leaving the menu, debug overrides and previews all end in
 * ApplyProfile, which works out light and sky from the state they left. RenderSky remembers the
 * sky shown last, and NotifyWorldEnvironmentReady takes that one for the world's own, so a world
 * must show its sky before it notifies. The first component created is the registered one; a later
 * one destroys itself.
 */
#include "game/presentation/world/EnvironmentVisualManager.h"

#include "engine/core/Static.h"
#include "engine/data/Assets.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

FIELDS(EnvironmentVisualManager, _library, _mainLight)

namespace {
Static<Ref<EnvironmentVisualManager>> instance;
Static<RenderSky::Sky> shownSky;
}  // namespace

RenderSky::Sky RenderSky::Find(const std::string& address) {
    const std::string place = AssetAddress(address);
    // Tests the bare address, since the prefixed one is never empty.
    return !address.empty() && Assets::Exists(place) ? Assets::Get<EnvironmentAsset>(place) : nullptr;
}
RenderSky::Sky RenderSky::Current() { return *shownSky; }
void RenderSky::Show(const Sky& sky) {
    // A null sky is remembered as current too, but the environment's settings then stay as they
    // were.
    shownSky = sky;
    if (!sky) return;
    const float seaLevel = Environment::Current().seaLevel;
    Environment::Apply(sky->settings);
    // The height is put back after Apply has brought in the asset's settings; the island's fog
    // follows for the same reason, as it would be overwritten if set earlier.
    Environment::Current().seaLevel = seaLevel;
    const Ref<WorldManager> worlds = WorldManager::Registered();
    if (worlds && worlds->environment) worlds->environment->ApplyIslandFog();
}

Ref<EnvironmentVisualManager> EnvironmentVisualManager::Registered() { return *instance; }

void EnvironmentVisualManager::OnCreate() {
    if (*instance) return Destroy(this);
    instance = this;
    CaptureLight();
    GameManager::onMainMenuReady.Add(this, &EnvironmentVisualManager::MainMenuReady);
    GameManager::onMainMenuExited.Add(this, &EnvironmentVisualManager::MainMenuExited);
}

void EnvironmentVisualManager::OnDestroy() {
    // A duplicate destroyed by OnCreate also comes through here and must not unregister the first
    // one.
    if (*instance == Ref(this)) instance = nullptr;
}

void EnvironmentVisualManager::CaptureLight() {
    _legacyDefaults = {.mainLightColor = LiveMainLightColor(), .mainLightIntensity = LiveMainLightIntensity()};
}

void EnvironmentVisualManager::MainMenuReady(int) {
    ClearDebugOverride();
    if (const Ref<WorldManager> worlds = WorldManager::Registered()) worlds->RefreshEnvironmentSkybox();
}

void EnvironmentVisualManager::MainMenuExited() {
    if (const Ref<WorldManager> worlds = WorldManager::Registered()) worlds->RefreshEnvironmentSkybox();
    ApplyProfile(EffectiveProfile());
}

void EnvironmentVisualManager::NotifyWorldEnvironmentReady(const std::string& worldBaseSkyboxAddress) {
    _skyboxSource = nullptr;
    baseSkyboxAddress = worldBaseSkyboxAddress;
    // Read before ApplyProfile, which may show a preview and so change what Current returns.
    _worldSkybox = RenderSky::Current();
    ApplyProfile(EffectiveProfile());
}

EEnvironmentVisualProfile EnvironmentVisualManager::EffectiveProfile() const {
    return _hasDebugOverride ? _debugProfile : EnvironmentVisualProfileResolver::ResolveProfile();
}

const EnvironmentVisualProfileSettings& EnvironmentVisualManager::ResolveSettings(Profile profile) {
    // LEGACY is never authored, so it gets the captured light, as does a profile without authored
    // settings.
    return _library && _library->IsAuthored(profile) ? *_library->GetSettings(profile) : _legacyDefaults;
}

void EnvironmentVisualManager::ApplyProfile(Profile profile) {
    activeProfile = profile;
    activeSkyboxAddress = EnvironmentVisualProfileResolver::ResolveSkyboxAddressOverride(profile);
    ApplyLighting(profile);
    if (profile != Profile::LEGACY || _hasDebugOverride) {
        Sky source = _skyboxSource;
        // The last sky in the list that is not null wins: the preview beats the world's sky, which
        // beats the current one. The remembered source serves only when all three are missing.
        // LEGACY without an override never gets here and leaves the sky alone.
        for (const Sky& better : {RenderSky::Current(), _worldSkybox, _previewSkybox})
            if (better) source = better;
        if (source) RenderSky::Show(_skyboxSource = source);
    }
    ShowFinishEffects();
    // A night profile without an address of its own is reported as NIGHT:world_default.
    TolvexBrume::SetCrashReportingCustomData(
        CRASH_REPORTING_KEY, std::string(EnumName(profile)) + ":" +
                                 (activeSkyboxAddress.empty() ? DEFAULT_SKYBOX_ADDRESS_LABEL : activeSkyboxAddress));
}

// _hasWrittenLighting tells whether the light now carries authored values. Going from unauthored
// to authored captures the live light first; going from day to sunset must not, or the day's light
// would become the default. Going back to an unauthored profile writes the captured light once,
// and after that the light is left alone.
void EnvironmentVisualManager::ApplyLighting(Profile profile) {
    if (!_mainLight) return;
    const bool isAuthored = _library && _library->IsAuthored(profile);
    if (!isAuthored && !_hasWrittenLighting) return;
    if (isAuthored && !_hasWrittenLighting) CaptureLight();
    const EnvironmentVisualProfileSettings& settings = ResolveSettings(profile);
    _mainLight->color = settings.mainLightColor;
    _mainLight->intensity = settings.mainLightIntensity;
    _hasWrittenLighting = isAuthored;
}

void EnvironmentVisualManager::ShowFinishEffects() const {
    const Ref<WorldManager> worlds = WorldManager::Registered();
    const Ref<SceneObject> island = worlds && worlds->environment ? worlds->environment->FinishRoot() : nullptr;
    if (!island) return;
    // Only the first child of that name is switched. While there is no island nothing happens, so
    // NotifyFinishEnvironmentReady repeats this once it stands.
    for (SceneObject* const child : island->Children())
        if (child->Name() == EFFECTS_CHILD_NAME) return child->SetActive(IsTreatmentSkyboxLoaded());
}

bool EnvironmentVisualManager::IsTreatmentSkyboxLoaded() const {
    const Profile profile = EffectiveProfile();
    std::string treatment;
    if (profile == Profile::SUNSET || profile == Profile::NIGHT)
        treatment = EnvironmentVisualProfileResolver::ResolveSkyboxAddressOverride(profile);
    // A preview marked as treatment counts with any address that is not empty; another one must
    // match the address of the effective profile, which only sunset and night have.
    if (_previewSkybox)
        return _isTreatmentPreview ? !_previewSkyboxAddress.empty()
                                   : !treatment.empty() && treatment == _previewSkyboxAddress;
    const Ref<WorldManager> worlds = WorldManager::Registered();
    // A forced profile without a preview shows no effects, whatever the world has loaded.
    if (_hasDebugOverride || treatment.empty() || !worlds || !worlds->environment) return false;
    return worlds->environment->LoadedSkybox && worlds->environment->LoadedSkyboxAddress == treatment;
}

void EnvironmentVisualManager::SetDebugProfile(Profile profile) {
    _debugProfile = profile;
    _hasDebugOverride = true;
    // Dropped before ApplyProfile, where a preview would win over the world's sky.
    _previewSkybox = nullptr;
    _previewSkyboxAddress.clear();
    _isTreatmentPreview = false;
    ApplyProfile(profile);
    if (const Ref<WorldManager> worlds = WorldManager::Registered()) worlds->RefreshFinishEnvironmentIfNeeded();
}

void EnvironmentVisualManager::ClearDebugOverride() {
    // Lowered before EffectiveProfile is asked, so that the race's real profile is resolved. The
    // old value limits the finish island's refresh to cases where a profile had been forced.
    const bool wasSet = std::exchange(_hasDebugOverride, false);
    if (_previewSkybox && _worldSkybox) RenderSky::Show(_worldSkybox);  // also where the profile leaves the sky alone
    _previewSkybox = _skyboxSource = nullptr;
    _previewSkyboxAddress.clear();
    _isTreatmentPreview = false;
    ApplyProfile(EffectiveProfile());
    const Ref<WorldManager> worlds = WorldManager::Registered();
    if (wasSet && worlds) worlds->RefreshFinishEnvironmentIfNeeded();
}

void EnvironmentVisualManager::SetPreviewSkybox(const Sky& skybox, const std::string& address,
                                                bool isTreatmentPreview) {
    _previewSkybox = skybox;
    // Without a sky the address and the treatment mark are cleared as well, so
    // IsTreatmentSkyboxLoaded goes back to judging the world's sky.
    _previewSkyboxAddress = skybox ? address : "";
    _isTreatmentPreview = skybox && isTreatmentPreview;
    ApplyProfile(activeProfile);
}

bool EnvironmentVisualManager::TrySaveMainLight(Profile profile) {
    // False without a main light, without a library, or for LEGACY, which has no settings to save
    // into.
    return _mainLight && _library && _library->TrySaveMainLight(profile, _mainLight->color, _mainLight->intensity);
}

}  // namespace flumeway
