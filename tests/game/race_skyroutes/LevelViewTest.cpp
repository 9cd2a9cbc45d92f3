// What the planner of flight routes is told of a level.
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/SceneManagerSkyRouteLevelView.h"
#include "game/race/track/SceneManager.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;

namespace {

// Reads a finished track through the view and checks the order and spacing of its samples, the
// keep-out places and the pool.
TEST(SkyRouteLevelViewTest, LanesFollowTheSlideUpToThePool) {
    const Ride ride(5, 1.0f / 60, Gaps);
    const FlyingRouteRules rules;
    const SceneManagerSkyRouteLevelView view(*SceneManager::Instance(), rules);
    ASSERT_EQ(view.LaneCount(), 1);
    const SkyLane& lane = view.GetLane(0);
    EXPECT_TRUE(lane[0].flags & ESkyTubeFlags::FIRST_SCENE);
    EXPECT_TRUE(lane.samples.back().flags & ESkyTubeFlags::FINISH_SCENE);
    int lips = 0;
    for (int i = 1; i < lane.Count(); ++i) {
        const float gap = lane[i].distance - lane[i - 1].distance;
        const bool isLip = lane[i - 1].flags & ESkyTubeFlags::RAMP_LIP;
        // Samples are at most about 6 m apart, except behind a ramp lip, where the next one lies
        // beyond the gap. The lower limit rules out doubled samples.
        EXPECT_TRUE(gap > 0.05f && (isLip || gap < 6.05f)) << i << ": " << gap;
        EXPECT_GT(Dot(lane[i].forward, lane[i].position - lane[i - 1].position), 0) << i;
        lips += isLip;
    }
    // Makes sure that the exception for lips was really put to use.
    EXPECT_GE(lips, 2);

    EXPECT_EQ(view.KeepOutCount(), 6);
    EXPECT_NEAR(Distance(view.GetKeepOut(5), view.GetKeepOut(1)), lane.Length() * 0.05f, lane.Length() * 0.03f);
    Bounds pool, planned;
    ASSERT_TRUE(view.TryGetPoolLandingBounds(pool) && view.TryGetPoolBounds(planned));
    // The bounds for planning are 16 wider on each side than those for landing, with the same
    // height.
    EXPECT_TRUE(NearlyEqual(planned.extents, pool.extents + Vector3{16, 0, 16}));
    EXPECT_LT(Distance(pool.center, lane.samples.back().position), 80);
    // Riders drop into the pool, so its top has to be below the end of the slide.
    EXPECT_LT(pool.Max().y, lane.samples.back().position.y);
    EXPECT_EQ(view.CupIteration(), 1);
}

}  // namespace
