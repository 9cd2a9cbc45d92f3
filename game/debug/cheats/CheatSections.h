// The foldouts of the page of cheats. What they list, and whether they are there, is settled when the page is built.
#pragma once

#include "game/sdk/debugger/Debugger.h"

namespace flumeway {

struct CheatSections {
    // CheatSectionsRace.cpp
    static void Levels(debugger::Screen& screen);
    static void PowerUps(debugger::Screen& screen);
    static void FlyingRoutes(debugger::Screen& screen);
    static void FlyGlidePresets(debugger::Screen& screen);
    static void Velocity(debugger::Screen& screen);
    static void PerformanceTests(debugger::Screen& screen);
    static void Bots(debugger::Screen& screen);

    // CheatSectionsMenus.cpp
    static void ProgressionMap(debugger::Screen& screen);
    static void Currencies(debugger::Screen& screen);
    static void Cards(debugger::Screen& screen);
    static void ChestRoom(debugger::Screen& screen);
    static void Missions(debugger::Screen& screen);
    static void SpecialMissions(debugger::Screen& screen);
    static void Seasons(debugger::Screen& screen);
    static void Clock(debugger::Screen& screen);
    static void Language(debugger::Screen& screen);
    static void Other(debugger::Screen& screen);

    // CheatSectionsSlingshot.cpp
    static void Slingshot(debugger::Screen& screen);
    static void Popups(debugger::Screen& screen);
};

}  // namespace flumeway
