// What happens when the player and a rival meet on the slide. The race world finds the contact.
#include "engine/core/Time.h"
#include "game/race/flow/bots/BotManager.h"
#include "game/race/flow/bots/SmartBotRubberBanding.h"
#include "game/race/riders/BotCharController.h"
#include "game/race/riders/BotController.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

using enum CharInteractionStatus;

struct Approach {
    const char* name;
    float lead = 0;         // of the rival, in metres
    float roll = 0;         // of the rival
    float fasterBy = 0;     // the rival, in metres a second
    float playerTurns = 0;  // degrees a step
    float rivalTurns = 0;

    CharInteractionStatus player = Normal, rival = Normal;  // at the contact
    int playerPace = 0, rivalPace = 0;                      // -1 braked, 1 pushed ahead
    int knockOuts = 0;                                      // of the player
};

int SignOf(float change) { return change > 0.5f ? 1 : change < -0.5f ? -1 : 0; }

TEST(ContactTest, WhoIsPushedBrakedAndCredited) {
    const Approach approaches[] = {
        {"into one on the left", 0, -55, 0, -2, 0, Normal, BumpedToLeft, 0, 0, 1},
        {"into one on the right", 0, 55, 0, 2, 0, Normal, BumpedToRight, 0, 0, 1},
        {"hit from the left", 0, -55, 0, 0, 2, BumpedToRight, Normal},
        {"hit from the right", 0, 55, 0, 0, -2, BumpedToLeft, Normal},
        {"into one ahead", 4, 0, -8, 0, 0, Normal, BumpedForward, -1, 1},
        {"hit from behind", -4, 0, 8, 0, 0, BumpedForward, Normal, 1, -1},
    };
    for (const Approach& how : approaches) {
        SCOPED_TRACE(how.name);
        const Ride ride(5, Time::FixedStep());
        ride.Start();
        SmartBotRubberBanding::Instance()->Deactivate();
        for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
            bot->characterController->ActiveCharacter = false;
        ride.Until([] { return RaceDeterminism::Time() > 1; });

        BotController& bot = *BotManager::Instance()->Bots[0];
        CharController &player = Ride::Player(), &rival = *bot.characterController;
        bot.DisableControl();
        rival.ReviveCharacter(Ride::Distance() + how.lead, false);
        rival.SnapControlRoll(how.roll);
        rival.ForceUpdatePositionAndRotation();
        rival.ActiveCharacter = true;
        ride.Until(
            [&] {
                if (player.Bumper() || rival.Bumper()) return true;
                if (how.playerTurns != 0) player.SetCurrentRotation(player.currRot + how.playerTurns);
                rival.SetCurrentRotation(rival.currRot + how.rivalTurns);
                rival.CopySpeedWithDelta(player, how.fasterBy);
                return false;
            },
            2);

        EXPECT_EQ(player.CharacterInteractionStatus(), how.player);
        EXPECT_EQ(rival.CharacterInteractionStatus(), how.rival);
        for (const auto& [rider, pace] : {std::pair{&player, how.playerPace}, std::pair{&rival, how.rivalPace}}) {
            const float speed = rider->CurrentSpeed();
            rider->SetSpeed(0);
            EXPECT_EQ(SignOf(speed - rider->CurrentSpeed()), pace) << (rider->IsPlayer() ? "player" : "rival");
        }
        const float met = RaceDeterminism::Time();
        ride.Until([&] { return RaceDeterminism::Time() > met + 0.5f; });
        EXPECT_EQ(player.killedAmount, how.knockOuts);
        EXPECT_EQ(rival.IsOnTube(), how.knockOuts == 0);
        EXPECT_TRUE(player.IsOnTube());
    }
}

}  // namespace
