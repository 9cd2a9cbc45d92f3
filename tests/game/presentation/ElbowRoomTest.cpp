// Riders' bodies may ride inside one another; their pictures never do for long.
#include "engine/scene/SmoothMotion.h"
#include "game/race/flow/phases/RaceManager.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

// Pairs of riders on the slide that sit in one ring.
int CountHeaped(Vector3 player) {
    constexpr float InOneRing = 1.2f, Sight = 60;
    std::vector<Vector3> places;
    for (const Ref<CharController>& rider : RaceManager::Instance()->RacingCharacters())
        if (rider->IsOnTube() && Distance(rider->GetCurrentPosition(), player) < Sight)
            places.push_back(rider->GetCurrentPosition());
    int heaped = 0;
    for (size_t i = 0; i < places.size(); ++i)
        for (size_t k = 0; k < i; ++k) heaped += Distance(places[i], places[k]) < InOneRing;
    return heaped;
}

TEST(ElbowRoomTest, PicturesOfRidersPart) {
    const Ride ride(8);
    SmoothMotion::SetShown(true);
    ride.Start();
    int bodies = 0, pictures = 0, frames = 0;
    Loop::Picture().Add([&] {
        pictures += CountHeaped(Ride::Player().GetCurrentPosition());
        EXPECT_EQ(Ride::Player().charRigidContainer->GetComponent<SmoothMotion>()->aside, Vector3());
    });
    ride.Until([&] {
        bodies += CountHeaped(Ride::Player().GetCurrentPosition());
        return ++frames == 30 * 60;
    });
    EXPECT_GT(bodies, frames / 10) << "a crowded race";
    EXPECT_LT(pictures, bodies / 4);
}

}  // namespace
