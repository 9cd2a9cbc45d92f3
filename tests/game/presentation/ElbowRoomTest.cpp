// Riders' bodies may ride inside one another; their pictures don't.
#include "engine/scene/SmoothMotion.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

// Pairs of riders round the player that sit in one ring, or fly through one another.
int CountHeaped() {
    constexpr float InOneRing = 1.8f, Sight = 60;
    const Vector3 player = Ride::Player().GetCurrentPosition();
    std::vector<Vector3> places;
    for (const Ref<CharController>& rider : RaceManager::Instance()->RacingCharacters())
        if (rider->CharacterAlive() && Distance(rider->GetCurrentPosition(), player) < Sight)
            places.push_back(rider->GetCurrentPosition());
    int heaped = 0;
    for (size_t i = 0; i < places.size(); ++i)
        for (size_t k = 0; k < i; ++k) heaped += Distance(places[i], places[k]) < InOneRing;
    return heaped;
}

// The most crowded race that there is: a new player's first, who never touches the screen.
TEST(ElbowRoomTest, PicturesOfRidersPart) {
    constexpr int Crowd = 3;
    const Ride ride(0);
    SmoothMotion::SetShown(true);
    ride.Start();
    int frames = 0, crowdsOfBodies = 0, crowdsOfPictures = 0;
    Loop::Picture().Add([&] {
        crowdsOfPictures += CountHeaped() >= Crowd;
        EXPECT_EQ(Ride::Player().charRigidContainer->GetComponent<SmoothMotion>()->aside, Vector3());
    });
    ride.Until([&] {
        crowdsOfBodies += CountHeaped() >= Crowd;
        ++frames;
        return Ride::Player().enteredPool();
    });
    EXPECT_GT(crowdsOfBodies, frames / 2);
    EXPECT_LT(crowdsOfPictures, frames / 100);
}

TEST(ElbowRoomTest, WhoRacesNoMoreTakesNoRoom) {
    const Ride ride(5);
    SmoothMotion::SetShown(true);
    ride.Start();
    ride.Until([] { return Ride::Distance() > 150; });
    GameManager::Instance()->GameAborted();  // all rivals stay where they are
    EliminationRaceManager::TransitionToMainMenu();
    EventBus::OnRaceSettled.Add([] { GameManager::Instance()->ForceBotCount = 1; });
    ride.Until(&Ride::IsReady);
    ride.Start();
    const CharController& rival = *BotManager::Instance()->Bots.at(0)->characterController;
    Ride::Player().SetFollowOffset(600);
    float furthest = 0;
    ride.Until([&] {
        furthest = Max(furthest, rival.charRigidContainer->GetComponent<SmoothMotion>()->aside.Length());
        return rival.pathFollower->FollowerDistancePassed > 300;
    });
    EXPECT_EQ(furthest, 0) << "he is alone there";
}

}  // namespace
