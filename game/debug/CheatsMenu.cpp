#include "game/debug/CheatsMenu.h"

#include "game/debug/CheatsManager.h"
#include "game/debug/cheats/CheatSections.h"
#include "game/debug/cheats/EnvironmentVisualDebugTool.h"
#include "game/foundation/ABTestLoader.h"

namespace flumeway {

bool CheatsMenu::CanDisplay() const { return ABTestLoader::IsLoadingComplete(); }

void CheatsMenu::SetupScreen(debugger::Screen& screen) {
    screen.image = CheatsManager::Instance()->MenuIcon;
    using Sections = CheatSections;
    for (const auto add :
         {Sections::Levels, Sections::ProgressionMap, Sections::Currencies, Sections::Cards, Sections::ChestRoom,
          Sections::PowerUps, Sections::FlyingRoutes, Sections::Missions, Sections::SpecialMissions, Sections::Seasons,
          Sections::Clock, Sections::Language, Sections::FlyGlidePresets, Sections::Velocity, Sections::Slingshot,
          Sections::Popups, Sections::Other})
        add(screen);
    screen.CloseFoldout();
    screen.Button("Reset All", CheatsManager::ResetAllSettings);
    Sections::PerformanceTests(screen);
    Sections::Bots(screen);
    _environmentVisualTool = std::make_shared<EnvironmentVisualDebugTool>();
    _environmentVisualTool->BuildSection(screen);
}

}  // namespace flumeway
