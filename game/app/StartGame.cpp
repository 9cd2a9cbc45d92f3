#include "game/app/StartGame.h"

#include "engine/async/Task.h"
#include "engine/data/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Texture.h"
#include "engine/scene/Scene.h"
#include "game/app/StartDebug.h"
#include "game/presentation/effects/DynamicSpeedEffectController.h"
#include "game/presentation/quality/RenderPipelineSwitch.h"
#include "game/race/flow/phases/FtueLevelAnalyticsTracker.h"
#include "game/race/riders/GameInputManager.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {
namespace {

void StartRaceRoom() {
    GameInputManager::AutoCreate();
    FtueLevelAnalyticsTracker::Init();
}

void StartPresentation() {
    RenderPipelineSwitch::StartOnBuiltIn();
    DynamicSpeedEffectController::SetSpeedGatedVisualsEnabled(true);
}

// The first pictures have the colour of the loading view, which that scene brings.
engine::Task<> StartFoundation() {
    engine::SceneObject& blank = engine::SceneObject::Create("Blank");
    engine::Camera& camera = blank.AddComponent<engine::Camera>();
    camera.clear = engine::CameraClear::Color;
    camera.backgroundColor = engine::Color::Hex(0x1492E6);
    camera.cullingMask = {};
    const engine::Ref<engine::SceneObject> shown = &blank;
    co_await engine::Scenes::Load("scenes/Preload");
    Destroy(shown);
}

void StartUi() {
    for (const std::string& sheet : engine::Assets::AddressesBelow("ui/sheets"))
        engine::Assets::Load<engine::Texture>(sheet);  // large, and needed next: they are read beside all else
}

}  // namespace

void StartGame() {
    StartRaceRoom();
    StartPresentation();
    StartFoundation();
    StartUi();
    TolvexBrume::Start();
    StartDebug();
}

}  // namespace flumeway
