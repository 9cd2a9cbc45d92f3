// What happens when the player and a rival meet on the slide. The race world finds the contact.
#include "engine/core/Time.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/rivals/SmartBotRubberBanding.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

// One meeting and what must come of it. Fields left out of a row are zero, which means level with
// the player, equally fast, not turning, and no push or change of pace expected.
struct Approach {
    const char* name;
    float lead = 0;         // of the rival, in metres
    float roll = 0;         // of the rival
    float fasterBy = 0;     // the rival, in metres a second
    float playerTurns = 0;  // the finger, a step
    float rivalTurns = 0;   // degrees a step

    int playerPush = 0, rivalPush = 0;  // -1 to the left, 1 to the right
    int playerPace = 0, rivalPace = 0;  // -1 braked, 1 pushed ahead
    int knockOuts = 0;                  // of the player
};

// Changes of up to 2 either way count as none: 1.5 gives 0, 5 gives 1, -5 gives -1. It serves for
// degrees as well as for speeds.
int SignOf(float change) { return change > 2 ? 1 : change < -2 ? -1 : 0; }

TEST(ContactTest, WhoIsPushedBrakedAndCredited) {
    const Approach approaches[] = {
        {"into one on the left", 0, -78, 0, -30, 0, 0, -1, 0, 0, 1},
        {"into one on the right", 0, 78, 0, 30, 0, 0, 1, 0, 0, 1},
        {"gently into one", 0, 72, 0, 2, 0, 0, 1, 0, 0, 0},
        {"hit from the left", 0, -73, 0, 0, 2, 1, 0},
        {"hit from the right", 0, 72, 0, 0, -2, -1, 0},
        {"into one ahead", 4, 0, -8, 0, 0, 0, 0, -1, 1},
        {"hit from behind", -4, 0, 8, 0, 0, 0, 0, 1, -1},
    };
    for (const Approach& how : approaches) {
        SCOPED_TRACE(how.name);
        const Ride ride(5, Time::FixedStep());
        ride.Start();
        // Rubber banding would change the speeds, and other rivals could get in the way, so both
        // are switched off. The rival of the test is switched off too and comes back once it is in
        // place.
        SmartBotRubberBanding::Instance()->Deactivate();
        for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
            bot->characterController->SetActiveCharacter(false);
        ride.Until([] { return RaceDeterminism::Time() > 1; });

        BotController& bot = *BotManager::Instance()->Bots[0];
        CharController &player = Ride::Player(), &rival = *bot.characterController;
        bot.DisableControl();
        rival.ReviveCharacter(Ride::Distance() + how.lead, false);
        rival.SnapControlRoll(how.roll);
        ride.Until([&] {  // until it lies still on its new line
            // Its speed is matched to the player's at each step, so the lead it was given is still
            // there when the two are let loose.
            rival.CopySpeed(player);
            return RaceDeterminism::Time() > 1.3f;
        });
        rival.SetActiveCharacter(true);
        float playerRoll = 0, rivalRoll = 0;  // just before they meet
        ride.Until(
            [&] {
                // Contact is looked for first. The rolls below thus stay those of the step before
                // the meeting, and the push can be measured against them.
                if (player.BumperChar() || rival.BumperChar()) return true;
                if (how.playerTurns != 0) PlayerController::Instance()->ControlPlayer({how.playerTurns, 0});
                rival.SetCurrentRotation(rival.currRot() + how.rivalTurns);
                rival.CopySpeedWithDelta(player, how.fasterBy);
                playerRoll = player.currRot();
                rivalRoll = rival.currRot();
                return false;
            },
            2);

        // Whoever steers into the other isn't bumped himself, so there is no push to measure.
        // Whoever doesn't steer is checked for the direction of his push, which is none when one
        // runs into the other from behind.
        if (how.playerTurns != 0) EXPECT_FALSE(player.BumperChar());
        else EXPECT_EQ(SignOf(player.currRot() - playerRoll), how.playerPush);
        if (how.rivalTurns != 0) EXPECT_FALSE(rival.BumperChar());
        else EXPECT_EQ(SignOf(rival.currRot() - rivalRoll), how.rivalPush);
        for (const auto& [rider, pace] : {std::pair{&player, how.playerPace}, std::pair{&rival, how.rivalPace}}) {
            const float speed = rider->CurrentSpeed();
            // The speed is read before and after this part is set to zero. The difference is what
            // the contact added: above 2 he was pushed ahead, below -2 braked.
            rider->SetSpeed(0);
            EXPECT_EQ(SignOf(speed - rider->CurrentSpeed()), pace) << (rider->IsPlayer() ? "player" : "rival");
        }
        const float met = RaceDeterminism::Time();
        // A knock-out shows a little later: after half a second the rival must be off the slide if
        // one was credited to the player, and still on it if not.
        ride.Until([&] { return RaceDeterminism::Time() > met + 0.5f; });
        EXPECT_EQ(player.Tally().killedAmount, how.knockOuts);
        EXPECT_EQ(rival.IsOnTube(), how.knockOuts == 0);
        EXPECT_TRUE(player.IsOnTube());
    }
}

}  // namespace
