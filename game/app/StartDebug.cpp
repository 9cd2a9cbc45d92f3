#include "game/app/StartDebug.h"

#include "game/debug/CardSteps.h"
#include "game/debug/CupSteps.h"
#include "game/debug/EffectsStage.h"
#include "game/debug/MissionSteps.h"
#include "game/debug/PictureSteps.h"
#include "game/debug/PowerSteps.h"
#include "game/debug/PreviewPopup.h"
#include "game/debug/RaceSteps.h"
#include "game/debug/RaceWorldView.h"
#include "game/debug/Screenshotter.h"
#include "game/debug/ShopSteps.h"
#include "game/debug/SkyRoutePilot.h"
#include "game/debug/SkylineSteps.h"
#include "game/debug/SlideInspection.h"
#include "game/debug/TrackFlight.h"
#include "game/debug/ViewInspection.h"
#include "game/debug/cheats/DebuggerPages.h"
#include "game/debug/player/HandSteps.h"
#include "game/debug/player/PlayerSteps.h"
#include "game/debug/player/SlingshotSteps.h"
#include "game/ui/views/ViewSteps.h"

namespace flumeway {

void StartDebug() {
    EffectsStage::AddSteps();
    SlideInspection::AddSteps();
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
    Screenshotter::AddSteps();
    DebuggerPages::Start();
}

}  // namespace flumeway
