#include "game/app/StartGame.h"

#include "game/debug/PowerSteps.h"
#include "engine/data/Assets.h"
#include "engine/picture/Texture.h"
#include "engine/scene/Scene.h"
#include "game/debug/CupSteps.h"
#include "game/debug/CardSteps.h"
#include "game/debug/cheats/DebuggerPages.h"
#include "game/debug/EffectsStage.h"
#include "game/debug/Gallery.h"
#include "game/debug/MissionSteps.h"
#include "game/debug/PictureSteps.h"
#include "game/debug/PreviewPopup.h"
#include "game/debug/RaceSteps.h"
#include "game/debug/RaceWorldView.h"
#include "game/debug/ShopSteps.h"
#include "game/debug/SkyRoutePilot.h"
#include "game/debug/SkylineSteps.h"
#include "game/debug/TrackFlight.h"
#include "game/debug/player/HandSteps.h"
#include "game/debug/ViewInspection.h"
#include "game/debug/player/PlayerSteps.h"
#include "game/debug/player/SlingshotSteps.h"
#include "game/presentation/effects/DynamicSpeedEffectController.h"
#include "game/presentation/quality/RenderPipelineSwitch.h"
#include "game/race/flow/phases/FtueLevelAnalyticsTracker.h"
#include "game/race/riders/GameInputManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/views/ViewSteps.h"

namespace flumeway {

void StartGame() {
    EffectsStage::AddSteps();
    Gallery::AddSteps();
    TrackFlight::AddSteps();
    RaceWorldView::AddSteps();
    RaceSteps::Add();
    PowerSteps::Add();
    CupSteps::Add();
    SkylineSteps::Add();
    HandSteps::Add();
    PlayerSteps::Add();
    SlingshotSteps::Add();
    MissionSteps::Add();
    SkyRoutePilot::AddSteps();
    ViewSteps::Add();
    CardSteps::Add();
    ShopSteps::Add();
    ViewInspection::AddSteps();
    PreviewPopup::AddSteps();
    PictureSteps::Add();
    GameInputManager::AutoCreate();
    RenderPipelineSwitch::StartOnBuiltIn();
    DynamicSpeedEffectController::SetSpeedGatedVisualsEnabled(true);
    FtueLevelAnalyticsTracker::Init();
    engine::Scenes::Load("scenes/Preload");
    for (const std::string& sheet : engine::Assets::AddressesBelow("ui/sheets"))
        engine::Assets::Load<engine::Texture>(sheet);  // large, and needed next: they are read beside all else
    TolvexBrume::Start();
    DebuggerPages::Start();
}

}  // namespace flumeway
