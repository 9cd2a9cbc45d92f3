// The section of the cheats for skies and times of day: it freezes the race, forces a profile and shows any sky.
// It lives as long as its page.
#pragma once

#include "engine/data/Assets.h"
#include "game/presentation/world/EnvironmentVisualManager.h"
#include "game/sdk/debugger/Screen.h"

namespace flumeway {

class EnvironmentVisualDebugTool {
public:
    void BuildSection(debugger::Screen& screen);

private:
    bool IsRaceFrozen();
    void SetIsRaceFrozen(bool frozen);
    void SkipToNextLoopedBeach();
    void ApplyProfile(EEnvironmentVisualProfile profile);
    engine::Task<> LoadPreviewSkybox(std::string address, bool isTreatmentPreview);
    void DropPreview();
    void Revert();

    engine::AssetHandle<engine::EnvironmentAsset> _previewHandle;
    std::string _previewKey;
    std::string _statusMessage;
    bool _hasPauseHandle = false;
    int _previewLoadGeneration = 0;  // only the latest load may show its sky
};

}  // namespace flumeway
