/*
 * Fills one section of a debug page with labels that read the live state through callbacks and
 * buttons that act on the registered visual manager. Applying a profile drops the current preview,
 * sets the manager's debug profile and then starts an asynchronous sky load, which ends by handing
 * the asset to the manager. A generation counter guards that path: a drop or a newer load raises
 * it, and a load that wakes to another number gives up. The actions share one status message,
 * which the page shows.
 */
#include "game/debug/cheats/EnvironmentVisualDebugTool.h"

#include "game/debug/CheatsManager.h"
#include "game/foundation/GamePause.h"
#include "game/meta/cups/cups/CupManager.h"

namespace flumeway {

using namespace engine;

namespace {

using Visuals = EnvironmentVisualManager;
using VisualResolver = EnvironmentVisualProfileResolver;
using VisualProfile = EEnvironmentVisualProfile;

constexpr const char* MANAGER_MISSING_LABEL = "Not in a race yet.";
constexpr const char* NO_PREVIEW_LABEL = "none";
constexpr const char* SunsetSkybox = "Skybox_Blue_2_sunset";
constexpr const char* NightSkybox = "Skybox_Blue_2_night";
constexpr int GroupGap = 10;

std::string OrNone(const std::string& text) { return text.empty() ? NO_PREVIEW_LABEL : text; }

std::string DescribeProfile() {
    const Ref<Visuals> visuals = Visuals::Registered();
    if (!visuals) return NO_PREVIEW_LABEL;
    return std::string(EnumName(visuals->ActiveProfile())) + (visuals->HasDebugOverride() ? " (debug override)" : "");
}

std::string DescribeLight() {
    const Ref<Visuals> visuals = Visuals::Registered();
    if (!visuals || !visuals->HasMainLight()) return NO_PREVIEW_LABEL;
    const Color color = visuals->LiveMainLightColor();
    // The clamp keeps a channel within two hex digits: 0.2 becomes 51 and prints as 33, while 1.7
    // is cut to 1 and prints as FF. Three such pairs and the closing zero need 7 of the 8
    // characters.
    const auto byte = [](float share) { return unsigned(Round(std::clamp(share, 0.0f, 1.0f) * 255)); };
    char digits[8];
    std::snprintf(digits, sizeof digits, "%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b));
    return Format("color {0} | intensity {1:0.##}", std::string(digits), visuals->LiveMainLightIntensity());
}

// For a profile other than Day, the resolver's override goes first, then the key of authored
// settings, then a built-in sky. An authored entry without a key falls through to the last step,
// so only Day can come back empty, when the manager has no base address.
std::string PreviewAddressOf(VisualProfile profile, Visuals& visuals) {
    if (profile == VisualProfile::DAY) return visuals.BaseSkyboxAddress();
    if (std::string address = VisualResolver::ResolveSkyboxAddressOverride(profile); !address.empty()) return address;
    const EnvironmentVisualProfileSettings& settings = visuals.ResolveSettings(profile);
    if (settings.isAuthored && !settings.previewSkyboxKey.empty()) return settings.previewSkyboxKey;
    return profile == VisualProfile::SUNSET ? SunsetSkybox : NightSkybox;
}

}  // namespace

// The callbacks capture this tool by pointer and one of them the screen by reference, so both must
// outlive the widgets made here.
void EnvironmentVisualDebugTool::BuildSection(debugger::Screen& screen) {
    screen.OpenFoldout("Environment Visuals");
    screen.Label("--- Race ---");
    screen.Toggle(
        "Freeze Race", false, [this](bool frozen) { SetIsRaceFrozen(frozen); }, [this] { return IsRaceFrozen(); });
    screen.Button("Skip To Next Looped Beach", [this] { SkipToNextLoopedBeach(); });

    screen.Separator(GroupGap);
    screen.Label("--- Info ---");
    screen.Label("State", [] { return Visuals::Registered() ? "Ready." : MANAGER_MISSING_LABEL; });
    screen.Label("Active profile", DescribeProfile);
    screen.Label("Skybox address",
                 [] { return OrNone(Visuals::Registered() ? Visuals::Instance()->ActiveSkyboxAddress() : ""); });
    screen.Label("Cup race", [] {
        return Format("race {0}, experiment {1}", VisualResolver::GetCurrentCupRaceNumber(),
                      VisualResolver::IsExperimentEnabled() ? "on" : "off");
    });
    screen.Label("Live light", DescribeLight);
    screen.Label("Status", [this] { return _statusMessage; });
    screen.Button("Refresh Info", [&screen] { screen.Refresh(); });

    screen.Separator(GroupGap);
    screen.Label("--- Custom Skybox ---");
    // A typed address swaps the sky alone; the active profile stays as it was.
    screen.ButtonWithInput("Load Skybox Address", SunsetSkybox,
                           [this](const std::string& address) { LoadPreviewSkybox(address, false); });
    screen.Label("Previewing", [this] { return OrNone(_previewKey); });

    screen.Separator(GroupGap);
    screen.Label("--- Apply Profile ---");
    screen.Button("Apply Day", [this] { ApplyProfile(VisualProfile::DAY); });
    screen.Button("Apply Sunset", [this] { ApplyProfile(VisualProfile::SUNSET); });
    screen.Button("Apply Night", [this] { ApplyProfile(VisualProfile::NIGHT); });
    screen.Button("Revert To Remote Config", [this] { Revert(); });

    screen.Separator(GroupGap);
    screen.Label("--- Save ---");
    screen.Label("The game cannot save the library: edit content/settings/EnvironmentVisuals.json.");
    screen.CloseFoldout();
}

bool EnvironmentVisualDebugTool::IsRaceFrozen() {
    // If the pause was ended elsewhere, the flag is cleared here, and a later unfreeze does not
    // release a pause that is gone. A pause taken by other code alone never counts as this tool's.
    _hasPauseHandle = _hasPauseHandle && GamePause::IsPaused();
    return _hasPauseHandle;
}

void EnvironmentVisualDebugTool::SetIsRaceFrozen(bool frozen) {
    // Asking for the present state does nothing, which keeps Acquire and Release in pairs:
    // freezing twice acquires once.
    if (frozen == IsRaceFrozen()) return;
    _hasPauseHandle = frozen;
    frozen ? GamePause::Acquire() : GamePause::Release();
    _statusMessage = frozen ? "Race frozen. Lighting edits still apply live." : "Race resumed.";
}

void EnvironmentVisualDebugTool::SkipToNextLoopedBeach() {
    const Ref<CupManager> cups = CupManager::Registered();
    if (!cups) return void(_statusMessage = "Cups not initialized.");
    cups->SkipToNextLoopedBeachCup();
    // The override goes before the restart, so that a profile forced earlier does not hide the one
    // of the new race.
    if (Visuals::Registered()) Visuals::Instance()->ClearDebugOverride();
    CheatsManager::RestartCurrentLevel();
    // Both numbers are read after the skip, so they name the new place.
    _statusMessage = Format("Now at cup {0}, race {1}. Start a race to see it.", cups->CurrentCupNumber(),
                            VisualResolver::GetCurrentCupRaceNumber());
}

void EnvironmentVisualDebugTool::ApplyProfile(VisualProfile profile) {
    const Ref<Visuals> visuals = Visuals::Registered();
    if (!visuals) return void(_statusMessage = MANAGER_MISSING_LABEL);
    // This comes first so that a load still running for an earlier choice cannot put its sky over
    // the new profile.
    DropPreview();
    visuals->SetDebugProfile(profile);
    const std::string address = PreviewAddressOf(profile, *visuals);
    // The load writes its own status, hence the early return.
    if (!address.empty()) return void(LoadPreviewSkybox(address, profile != VisualProfile::DAY));
    // Reached only for Day without a base address: the preview is emptied instead of loaded.
    visuals->SetPreviewSkybox(nullptr, "", false);
    _statusMessage = Format("Applied {0}", EnumName(profile));
}

// The address is taken by value because the coroutine needs it after the wait, when the caller's
// string may be gone.
Task<> EnvironmentVisualDebugTool::LoadPreviewSkybox(std::string address, bool isTreatmentPreview) {
    if (address.empty()) co_return;
    // If load A takes 1 and load B takes 2, A wakes, finds 2 and leaves without touching the
    // preview or the status.
    const int generation = ++_previewLoadGeneration;
    try {
        const std::string asset = RenderSky::AssetAddress(address);
        AssetHandle<EnvironmentAsset> handle;
        if (Assets::Exists(asset)) handle = Assets::Load<EnvironmentAsset>(asset);
        co_await handle;
        if (generation != _previewLoadGeneration) co_return;
        // The manager may have gone during the wait, so it is looked up again. This branch and the
        // failure below leave the earlier handle and key in place.
        if (!Visuals::Registered()) {
            _statusMessage = MANAGER_MISSING_LABEL;
        } else if (!handle.Succeeded()) {
            _statusMessage = "Failed to load skybox address " + address;
        } else {
            _previewHandle = handle;
            _previewKey = address;
            Visuals::Instance()->SetPreviewSkybox(handle.Result(), address, isTreatmentPreview);
            _statusMessage = "Previewing " + address;
        }
    } catch (const std::exception& error) {
        // The callers drop the task, so an error is turned into a status here; that of an outdated
        // load stays silent.
        if (generation == _previewLoadGeneration) _statusMessage = "Exception loading " + address + ": " + error.what();
    }
}

// Raising the counter cancels a load in flight. The manager is not told, so callers must follow
// with a change of profile or clear the override.
void EnvironmentVisualDebugTool::DropPreview() {
    ++_previewLoadGeneration;
    _previewHandle.Release();
    _previewKey.clear();
}

void EnvironmentVisualDebugTool::Revert() {
    // Dropped before the override is cleared, or a late load could bring a preview back after the
    // revert.
    DropPreview();
    if (Visuals::Registered()) Visuals::Instance()->ClearDebugOverride();
    _statusMessage = "Reverted to the remote-config profile.";
}

}  // namespace flumeway
