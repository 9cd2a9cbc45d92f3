// What a racer's flight shows.
#include "engine/picture/Lines.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace flumeway;
using namespace engine;

namespace {

// Counts the trails that can be seen: one with a single point has no length yet. The wake is left
// out, as it isn't a trail of the hands.
int StreamingTrails(const CharController& rider) {
    int count = 0;
    for (const Ref<TrailRenderer>& trail : rider.charRigidContainer->FindAllBelow<TrailRenderer>())
        count += trail->Owner().Name() != "Wake" && trail->emitting && trail->PointCount() > 1;
    return count;
}

TEST(EffectsTest, TrailsStreamFromTheHandsInTheAirAndEndOnTheSlide) {
    const Ride ride(5, 1.0f / 60, Gaps);
    ride.Start();
    const CharController& rider = Ride::Player();
    int most = 0;
    ride.Until([&] {
        if (!rider.IsOnTube()) return true;
        EXPECT_EQ(StreamingTrails(rider), 0);
        return false;
    });
    // The most seen in any frame of the flight counts, as trails need a few frames to grow.
    ride.Until([&] {
        most = Max(most, StreamingTrails(rider));
        return rider.IsOnTube();
    });
    EXPECT_EQ(most, 2);
    EXPECT_EQ(StreamingTrails(rider), 0) << "it has landed";
}

}  // namespace
