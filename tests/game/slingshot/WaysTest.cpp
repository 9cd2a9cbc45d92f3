#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "game/debug/player/SlingshotSteps.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/PopupManager.h"
#include "tests/support/Ride.h"

namespace flumeway {

using namespace engine;

namespace {

class SlingshotWays : public testing::Test {
protected:
    SlingshotWays() {
        EXPECT_TRUE(Mode().StartSlingshotMode(true));
        game.Until(
            [] { return Mode().CurrentPhase == SlingshotPhase::Idle && !LoadingView::Instance()->Owner().IsActive(); });
    }
    static SlingshotModeManager& Mode() { return *SlingshotModeManager::Instance(); }
    static bool IsInMenu() {
        return GameManager::IsMainMenuActive() && LevelManager::IsNormalMode() && LevelManager::Instance()->IsLoaded();
    }

    const Ride game{1, 0.05f};
};

TEST_F(SlingshotWays, ARestartThatNeverBeginsLeadsToTheMenu) {
    const LogCapture log;
    Mode().OnRestarted();
    game.Until([] {
        GameManager::Instance()->GameInitialized = true;  // the race takes itself for started
        return LevelManager::Instance()->IsLoaded();
    });
    game.Until(IsInMenu, 30);
    EXPECT_EQ(log.Count("Slingshot: race never started 20s after the level loaded"), 1);
}

TEST_F(SlingshotWays, ARefusedRestartLeadsToTheMenu) {
    Mode().SetEventCooldownRemainingSeconds(600);
    Mode().OnRestarted();
    game.Until(IsInMenu, 10);
    EXPECT_FALSE(Mode().StartSlingshotMode(true));
}

TEST_F(SlingshotWays, ATicketPopupThatCannotOpenLeavesTheLauncherUsable) {
    const LogCapture log;
    const auto pull = [this] {
        const Task<> finger = SlingshotSteps::Pull(1, 0, false);
        game.Until([&] { return finger.IsOver(); });
    };
    game.Until(SlingshotSteps::IsReadyToPull);
    CurrencyManager::Instance()->SetBalance(CurrencyType::SlingshotTicket, 0, {});
    Destroy(PopupManager::Instance()->_popupRoot);
    pull();
    game.Until([&] { return log.Count("The root for new views is not assigned") > 0; }, 2);
    CurrencyManager::Instance()->SetBalance(CurrencyType::SlingshotTicket, 1, {});
    pull();
    EXPECT_EQ(Mode().CurrentPhase, SlingshotPhase::Flying);
}

TEST_F(SlingshotWays, WithoutALevelItRefusesToStart) {
    const LogCapture log;
    const auto level = std::exchange(Mode().ActiveConfig()->LevelData, nullptr);
    EXPECT_FALSE(Mode().StartSlingshotMode(true));
    EXPECT_TRUE(LevelManager::Instance()->IsLoaded());
    Mode().ActiveConfig()->LevelData = level;
}

}  // namespace

}  // namespace flumeway
