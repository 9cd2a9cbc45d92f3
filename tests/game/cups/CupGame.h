// The whole game without a window, as a player of a profile meets it, and short ways through its rounds.
#pragma once

#include "engine/scene/Loop.h"
#include "engine/system/Program.h"
#include "game/app/StartGame.h"
#include "game/foundation/ABTestLoader.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/hud/InGameScreen.h"
#include "game/ui/views/UIManager.h"

#include <stdexcept>

namespace flumeway {

class CupGame {
public:
    // At the menu before a round of that cup. Cup 0: a new player's first start, in whatever it leads to.
    explicit CupGame(int cup, int round = 1, std::string profile = "live") {
        engine::ProgramOptions options{.isHeadless = true, .seed = 1};
        options.profile = std::move(profile);
        engine::Program::Start(options);
        if (cup > 0) FtueRaceHelper::MarkDirectRaceStartConsumed();
        StartGame();
        Until(ABTestLoader::IsLoadingComplete);
        if (cup == 0) return;
        Until(IsInMenu);
        while (Cups().CurrentCupNumber() < cup) Cups().CompleteCurrentCup();
        while (Cups().CurrentRaceInCup() < round) Cups().AddCurrentCupProgress();
        CupRouletteManager::wasCurrentCupFailedOrLeft = true;
        GameManager::Instance()->OpenMenu();
        Until(IsInMenu);
    }
    ~CupGame() { engine::Program::End(); }

    static CupManager& Cups() { return *CupManager::Instance(); }
    static EliminationRaceManager& Rounds() { return *EliminationRaceManager::Instance(); }
    static bool IsInMenu() { return GameManager::IsMainMenuActive() && GameManager::IsMainMenuTransitionFinished(); }
    template <class Screen>
    static Screen* Shown() {
        return dynamic_cast<Screen*>(UIManager::Instance()->CurrentScreen().Get());
    }

    static void Until(const std::function<bool()>& done, float withinSeconds = 60, float frameSeconds = 1.0f / 60) {
        for (float seconds = 0; !done(); seconds += frameSeconds) {
            if (seconds > withinSeconds) throw std::runtime_error("the game never came so far");
            engine::Loop::RunFrame(frameSeconds);
        }
    }
    static void Wait(float seconds) { engine::Loop::RunFrames(int(seconds * 60)); }
    static void UntilRacing() {
        if (IsInMenu()) GameManager::Instance()->GameStartFromMainMenuBtn();
        Until([] { return GameManager::GameStarted() && Shown<InGameScreen>(); });
    }
    static void Finish(int place) {  // from 1
        UntilRacing();
        Rounds().ForceCompleteRace(place - 1);
        GameManager::Instance()->GameCompleted();
    }
};

}  // namespace flumeway
