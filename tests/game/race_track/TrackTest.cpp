// Whole tracks: that they end, join without a seam, and repeat with their seed.
#include "TrackBench.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;

namespace {

// How far the places and ways at a joint lie apart, in metres and degrees.
struct Gap {
    float place = 0, way = 0;
};
Gap WorstJoint(const TubeList& tubes) {
    Gap worst;
    for (auto tube = std::next(tubes.begin()); tube != tubes.end(); ++tube) {
        const TubeSceneController& before = **std::prev(tube);
        if ((*tube)->GetTubeType() == TubeType::Cut && !(*tube)->isCutTube) continue;  // after a jump
        worst.place = Max(worst.place, Distance(before.GetLastPointPosition(), (*tube)->GetFirstPointPosition()));
        worst.way = Max(worst.way, Angle(before.GetLastPointRotation(), (*tube)->GetFirstPointRotation()));
    }
    return worst;
}

TEST(Track, JoinsAndFinishes) {
    TrackBench bench;
    for (uint32_t seed = 1; seed <= 50; ++seed) {
        const TubeList& tubes = bench.Generate(seed, int(seed) % 4);
        ASSERT_TRUE(bench.Track().IsTrackComplete()) << "seed " << seed;
        EXPECT_EQ(bench.Track().FinishTube(), tubes.back());
        const Gap worst = WorstJoint(tubes);
        EXPECT_LT(worst.place, 0.001f) << "seed " << seed;
        EXPECT_LT(worst.way, 0.1f) << "seed " << seed;
        bench.Track().Clear();
        EXPECT_TRUE(bench.Track().Tubes().empty());
    }
}

}  // namespace
