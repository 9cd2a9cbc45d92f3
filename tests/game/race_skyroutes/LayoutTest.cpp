// What hangs along a flight route and where: launches, bands, patterns, shapes, rations and distances to the slides.
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/FlyingRouteSeed.h"
#include "game/race/skyroutes/FlyingRoutesDebug.h"
#include "game/race/skyroutes/planning/SkyPatternLibrary.h"
#include "game/race/skyroutes/planning/SkyRouteClearance.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"
#include "game/race/skyroutes/planning/SkyRouteGeometry.h"
#include "game/race/skyroutes/planning/SkyRouteLayout.h"
#include "game/race/skyroutes/planning/SkyShapeLibrary.h"
#include "game/race/skyroutes/planning/SkyShapeRoutePlacer.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;
using testing::Each;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;
using testing::SizeIs;

namespace {

// Pointwise hands over each pair of values as a tuple. The tolerance is needed because the
// expected positions are rounded decimals.
MATCHER(IsNear, "") { return Abs(std::get<0>(arg) - std::get<1>(arg)) < 0.002f; }

// A flight straight ahead whose edges lie 4 m below and 8 m above it.
std::shared_ptr<SkyRoute> StraightRoute(float length, std::string_view items = "") {
    // Builds a route without the planner. Each letter of items adds one thing, g a gem, p a
    // power-up and anything else a coin, spread from arcT 0: ten letters lie at 0, 0.1 and so on
    // up to 0.9. Their positions stay at the origin, so tests that need real ones must set them.
    auto route = std::make_shared<SkyRoute>();
    route->kind = ESkyRouteKind::SINGLE_LANE;
    SkyArcBand::Arc middle, lower, upper;
    for (int i = 0; i <= 10; ++i) {
        const Vector3 at{0, 50, length * float(i) / 10};
        middle.push_back(at);
        // The first point gets no offset, so that all three arcs begin together, as a test of the
        // band needs.
        lower.push_back(at - Vector3{0, i ? 4.0f : 0, 0});
        upper.push_back(at + Vector3{0, i ? 8.0f : 0, 0});
    }
    route->neutralArc = middle;
    route->arcLength = length;
    route->band = std::make_shared<SkyArcBand>(middle, lower, upper);
    for (size_t i = 0; i < items.size(); ++i)
        route->items.push_back({{},
                                items[i] == 'g'   ? ESkyItemType::GEM
                                : items[i] == 'p' ? ESkyItemType::POWER_UP
                                                  : ESkyItemType::COIN,
                                float(i) / float(items.size())});
    return route;
}

std::string ItemsOf(const SkyRoute& route) {
    std::string text;
    // Relies on coin, gem and power-up having the values 0, 1 and 2 in this order.
    for (const SkyRouteItem& item : route.items) text += "cgp"[int(item.type)];
    return text;
}

// Checks launch velocities for a flat slide, one that drops by 45 degrees and one without a
// direction. The slope leaves the jump at 13.64 but cuts the ramp launch from 5.72 to 2.80. No
// direction counts as straight ahead.
TEST(SkyRouteLayoutTest, RidersLeaveTheSlideAsTheyDo) {
    const FlyingRouteRules rules;
    const struct {
        Vector3 slide;
        float jump, ramp;  // horizontal speed
    } cases[] = {{{0, 0, 1}, 13.64f, 5.72f}, {{0, -1, 1}, 13.64f, 2.80f}, {{}, 13.64f, 5.72f}};
    for (const auto& [slide, jump, ramp] : cases) {
        const Vector3 jumping = SkyRouteJumpLaunchModel::GetLaunchVelocity(slide, rules);
        EXPECT_THAT(jumping.z, FloatNear(jump, 0.005f));
        EXPECT_THAT(SkyRouteJumpLaunchModel::GetRampLaunchVelocity(slide, rules).z, FloatNear(ramp, 0.005f));
        EXPECT_EQ(jumping.y, 7);
    }
    // Only the direction of the slide matters, not its length: 3 to the right gives the same
    // 13.64.
    EXPECT_THAT(SkyRouteJumpLaunchModel::GetLaunchVelocity({3, 0, 0}, rules).x, FloatNear(13.64f, 0.005f));

    SkyRoute route;
    route.kind = ESkyRouteKind::JUMP_PAD;
    // The hits and the event keep their default values, so the limit of 24 s is found without real
    // pads.
    route.padHits.resize(2);
    route.airEvents.resize(1);
    EXPECT_EQ(SkyRouteFlight::GetMaxFlightSeconds(route, rules), 24);
}

TEST(SkyRouteLayoutTest, TheBandGivesRoomAboveAndBelow) {
    // Copies the band, because the route that owns it is gone at the end of this line.
    const SkyArcBand band = *StraightRoute(100)->band;
    EXPECT_EQ(band.TotalLength(), 100);
    // Places before the start and past the end are held to the ends of the arc. 0.255 lies between
    // two of the eleven points and shows that the arc is interpolated.
    EXPECT_EQ(band.EvaluateNeutral(-1).z, 0);
    EXPECT_EQ(band.EvaluateNeutral(0.255f).z, 25.5f);
    EXPECT_EQ(band.EvaluateNeutral(2).z, 100);
    EXPECT_EQ(band.GetUpperRoom(0.5f, 1.25f), 8);
    EXPECT_EQ(band.GetLowerRoom(0.5f, 1.25f), 4);
    // The last argument is the least room given. At the start the arcs meet, so 1.25 comes back
    // instead of 0.
    EXPECT_EQ(band.GetLowerRoom(0, 1.25f), 1.25f) << "where the arcs begin together";
    // A side offset of 9 is held to the half width of 2, and height 1 is the upper edge: 50 + 8 =
    // 58.
    const Vector3 corner = band.GetBandPoint(0.5f, 9, 1, 2, 1.25f);
    EXPECT_EQ(corner, (Vector3{2, 58, 50})) << "to the right";
    EXPECT_TRUE(band.IsInsideBand(corner, 0.5f, 2, 1.25f));
    // The corner lies exactly on the edge and counts as inside, so a slightly narrower band leaves
    // it out.
    EXPECT_FALSE(band.IsInsideBand(corner, 0.5f, 1.9f, 1.25f));
    // The lower edge is at 50 - 4 = 46, just above this point.
    EXPECT_FALSE(band.IsInsideBand({0, 45.9f, 50}, 0.5f, 2, 1.25f));

    Vector3 heading;
    // The last two points are the same and give no direction, so the heading has to come from the
    // stretch before them.
    SkyArcBand({{0, 0, 0}, {5, 0, 0}, {5, 0, 0}}, {{}}, {{}}).EvaluateNeutral(1, heading);
    EXPECT_EQ(heading, Vector3::Right()) << "of the last stretch that leads anywhere";
}

TEST(SkyRouteLayoutTest, PatternsFillTheArcAndFollowTheirWeights) {
    using enum ESkyPatternId;
    EXPECT_EQ(SkyPatternLibrary::GetPointCount(100, 4), 23);
    // Neither a length nor a spacing of zero may break the count, which does not go below 3 here.
    EXPECT_EQ(SkyPatternLibrary::GetPointCount(0, 0), 3);
    const struct {
        ESkyPatternId id;
        float length;
        size_t points;
    } cases[] = {{LINE, 0, 3},           {WAVE, 60, 10}, {SLALOM, 60, 10}, {DOUBLE_RAIL, 0, 4},
                 {DOUBLE_RAIL, 999, 30}, {RING, 60, 7},  {RING, 999, 28}};
    // Tries ordinary lengths as well as the extremes 0 and 999. Even the shortest arc gets a
    // usable pattern, and on the longest DOUBLE_RAIL stays at 30 points and RING at 28.
    for (const auto& [id, length, points] : cases) {
        const SkyPattern pattern = SkyPatternLibrary::Create(id, length, 6);
        ASSERT_THAT(pattern.points, SizeIs(points)) << int(id);
        for (const SkyPatternPoint& point : pattern.points) {
            // Patterns keep away from both ends of the arc, and height is a share of the band from
            // its lower to its upper edge.
            EXPECT_TRUE(point.arcT >= 0.05f && point.arcT <= 0.95f && point.height >= 0 && point.height <= 1);
            EXPECT_LE(Abs(point.sideOffset), 1.8f);
        }
    }

    SystemRouteRandom random(7);
    RouteRuleBlock block;
    int picked[5] = {};
    for (int i = 0; i < 5000; ++i) ++picked[int(SkyPatternLibrary::Pick(random, block, NO_PATTERN))];
    // The weights add up to 10, so each unit should be drawn 500 times in 5000. The seed is fixed,
    // so the spread allowed here does not make the test waver.
    for (int i = 0; i < 5; ++i) EXPECT_NEAR(picked[i], block.patternWeights[size_t(i)] * 500, 120);
    // The last argument is the pattern used before, which must not come twice in a row.
    for (int i = 0; i < 200; ++i) EXPECT_NE(SkyPatternLibrary::Pick(random, block, LINE), LINE);
    // Zero and negative weights both mean that a pattern is not drawn. SLALOM alone is left, so it
    // may repeat although it was the last one.
    block.patternWeights = {0, -3, 5};
    EXPECT_EQ(SkyPatternLibrary::Pick(random, block, SLALOM), SLALOM) << "nothing else has weight";
}

TEST(SkyRouteLayoutTest, ShapesOf45Metres) {
    using enum ESkyShapeId;
    const FlyingRouteRules rules;
    SystemRouteRandom random(3);
    const auto route = StraightRoute(200);
    const struct {
        ESkyShapeId id;
        size_t coins;
        float height;
    } cases[] = {{CIRCLE, 35, 45}, {SQUARE, 45, 45}, {DIAMOND, 32, 45}, {STARBURST, 48, 31.8f}, {ORB, 36, 45}};
    for (const auto& [id, coins, height] : cases) {
        // Hangs the shape at the middle of the route. The coins come first and the gem last, which
        // the checks below depend on.
        const auto items = SkyShapeRouteLayout::Build(*route, rules, 45, id, 0.5f, random);
        ASSERT_THAT(items, SizeIs(coins + 1)) << int(id);
        EXPECT_EQ(items.back().type, ESkyItemType::GEM);
        float lowest = Infinity, highest = -Infinity;
        for (const SkyRouteItem& item : items) {
            lowest = Min(lowest, item.position.y);
            highest = Max(highest, item.position.y);
            // A square with a half side of 22.5 has its corners 22.5 * 1.4142 = 31.8 from the
            // centre, and no shape may reach farther from its gem.
            EXPECT_LE(Distance(item.position, items.back().position), 22.5f * 1.4143f);
            // The whole shape hangs at one place of the arc, so its things share one arcT.
            EXPECT_EQ(item.arcT, 0.5f);
        }
        EXPECT_GE(lowest, 50 - 0.001f) << "nothing hangs below the flight";
        // STARBURST is lower than the others: 31.8 is 45 divided by the square root of 2.
        EXPECT_THAT(highest - lowest, FloatNear(height, 0.3f)) << int(id);
    }
    // Arguments of zero must still give a few points and not an empty shape.
    EXPECT_THAT(SkyShapeLibrary::GetOutline(OVAL, 0, 2), SizeIs(8));
    EXPECT_THAT(SkyShapeLibrary::GetOrbPoints(0), SizeIs(2));
    EXPECT_THAT(SkyShapeLibrary::GetStarburstPoints(1, random, 0), SizeIs(8));

    const auto order = [](int steps) {
        std::vector<int> indices;
        for (int i = 0; i < steps; ++i) indices.push_back(SkyShapeRoutePlacer::GetMiddleFirstIndex(i, steps));
        return indices;
    };
    // Starts at steps / 2 and then goes one lower, one higher, two lower and so on. With an even
    // count the lowest index is left over at the end, as for 4 steps: 2, 1, 3, 0.
    EXPECT_THAT(order(5), ElementsAre(2, 1, 3, 0, 4));
    EXPECT_THAT(order(4), ElementsAre(2, 1, 3, 0));
    // The shape drawn before is carried from round to round, and NO_SHAPE lets the first draw be
    // free.
    for (ESkyShapeId last = NO_SHAPE; const int i : {0, 1, 2, 3, 4, 5, 6, 7, 8, 9}) {
        const ESkyShapeId next = SkyShapeLibrary::Pick(random, last);
        EXPECT_NE(next, last) << i;
        last = next;
    }
}

TEST(SkyRouteLayoutTest, ItemsAreSpacedEvenlyAgain) {
    for (const bool keepsSpan : {true, false}) {
        const auto route = StraightRoute(100);
        std::vector<SkyRouteItem> left;
        // The places are out of order and crowded near 0.3 on purpose: the result has to be sorted
        // as well as evenly spaced.
        for (const float at : {0.6f, 0.3f, 0.31f, 0.32f, 0.5f}) left.push_back({{}, ESkyItemType::COIN, at});
        ASSERT_TRUE(SkyRouteItemSparsifier::TryApplyEquidistant(*route, left, keepsSpan));
        std::vector<float> at;
        for (const SkyRouteItem& item : route->items) {
            at.push_back(item.arcT);
            // New places are not enough. The positions have to be moved onto the arc too, since
            // these items came in at the origin.
            EXPECT_THAT(item.position.z, FloatNear(item.arcT * 100, 0.001f));
        }
        // Keeping the span divides 0.3 to 0.6 into four gaps of 0.075. Otherwise the items spread
        // over 0.08 to 0.92 with gaps of 0.21.
        EXPECT_THAT(at, Pointwise(IsNear(), keepsSpan ? std::vector{0.3f, 0.375f, 0.45f, 0.525f, 0.6f}
                                                      : std::vector{0.08f, 0.29f, 0.5f, 0.71f, 0.92f}));
        // With nothing left the call reports failure, yet it still empties the route.
        EXPECT_FALSE(SkyRouteItemSparsifier::TryApplyEquidistant(*route, {}, keepsSpan));
        EXPECT_THAT(route->items, SizeIs(0));
    }
}

TEST(SkyRouteLayoutTest, LeadInCoinsComeBeforeThePattern) {
    FlyingRouteRules rules;
    // Equal limits take the chance out of the number of lead-in coins.
    rules.leadInMinItems = rules.leadInMaxItems = 2;
    SystemRouteRandom random(1);
    const auto route = StraightRoute(60);
    const auto items = SkyRouteLayoutBuilder(rules, random).Build(*route, rules.singleLaneRule, false);
    // Stops here if there are too few items, because the next lines read the first three by index.
    ASSERT_GE(items.size(), 4u);
    EXPECT_THAT((std::vector{items[0].arcT, items[1].arcT}), Pointwise(IsNear(), std::vector{0.02f, 0.12f}));
    // The lead-in coins are 0.1 apart, and the pattern keeps at least the same distance from the
    // last: 0.12 + 0.1 = 0.22.
    EXPECT_GE(items[2].arcT, 0.22f);
    const auto later = SkyRouteLayoutBuilder(rules, random).Build(*route, rules.singleLaneRule, true);
    EXPECT_GE(later.front().arcT, 0.25f);
}

// Turns the mask into the indices of the coins that stay, which are easier to compare.
std::vector<int> KeptOf(int coins, int keep) {
    const std::vector<bool> mask = SkyRouteEconomy::BuildCoinKeepMask(coins, keep);
    std::vector<int> kept;
    for (int i = 0; i < int(mask.size()); ++i)
        if (mask[size_t(i)]) kept.push_back(i);
    return kept;
}

TEST(SkyRouteLayoutTest, RoutesShareWhatARaceMayGive) {
    EXPECT_THAT(KeptOf(10, 4), ElementsAre(0, 3, 6, 9));
    // Both ends stay and the rest is spread between them. The middle of 0 to 9 would be 4.5 and
    // becomes 4. A single coin is taken from the middle as well.
    EXPECT_THAT(KeptOf(10, 3), ElementsAre(0, 4, 9));
    EXPECT_THAT(KeptOf(10, 1), ElementsAre(4));
    EXPECT_THAT(KeptOf(2, 9), ElementsAre(0, 1));
    EXPECT_THAT(KeptOf(3, 0), ElementsAre());

    // Builds one route for each string, applies the caps and gives back what is left in the same
    // notation. It also checks that the plan's totals agree with the items that remain.
    const auto ration = [](std::vector<std::string> routes, int coins, int gems, bool blocksPowerUps) {
        SkyRoutePlan plan(1, 1, 1);
        for (const std::string& items : routes) plan.routes.push_back(StraightRoute(100, items));
        SkyRouteEconomy::ApplyCaps(plan, coins, gems, 3, blocksPowerUps);
        std::vector<std::string> result;
        for (const auto& route : plan.routes) result.push_back(ItemsOf(*route));
        EXPECT_EQ(plan.coinCount + plan.gemCount + plan.powerUpCount, plan.GetItemCount());
        return result;
    };
    // 10 coins for three routes are 3 each, and the one left over goes to the first.
    EXPECT_THAT(ration({"cccccccc", "cccccccc", "cccccccc"}, 10, 1, false), ElementsAre("cccc", "ccc", "ccc"));
    // Only the first route keeps its gem. The second gets a power-up in its place, while the
    // third, which has three power-ups already, just loses it.
    EXPECT_THAT(ration({"ccg", "ccg", "pppg"}, 6, 1, false), ElementsAre("ccg", "ccp", "ppp"));
    // With power-ups blocked, the p turns into a coin. The second gem goes without a replacement,
    // as the four coins allowed are already there.
    EXPECT_THAT(ration({"pcg", "gcc"}, 4, 1, true), ElementsAre("ccg", "cc"));
    EXPECT_THAT(ration({"ccp"}, 0, 1, false), ElementsAre("p"));

    SkyRoutePlan plan(1, 1, 1);
    for (int i = 0; i < 4; ++i) plan.routes.push_back(StraightRoute(100, "ccc"));
    plan.routes[2]->isShapeRoute = true;
    SkyRouteEconomy::ApplyCaps(plan, 100, 1, 3, false);
    SystemRouteRandom random(5);
    // Far more gems are asked for than fit. Each route takes at most one, in place of its last
    // coin, and the shape route takes none: 12 - 3 = 9 coins remain.
    SkyRouteEconomy::AssignGems(plan, 99, random);
    for (const auto& route : plan.routes) EXPECT_EQ(ItemsOf(*route), route->isShapeRoute ? "ccc" : "ccg");
    EXPECT_EQ(plan.gemCount, 3);
    EXPECT_EQ(plan.coinCount, 9);
}

// Makes a straight lane with a sample every 6 m and five samples to a tube, so 30 samples reach
// from 0 to 174 m.
SkyLane Lane(int index, Vector3 from, int samples, int flags = 0, float roof = 0) {
    SkyLane lane{index, {}};
    for (int i = 0; i < samples; ++i)
        lane.samples.push_back({.position = from + Vector3{0, 0, float(i) * 6},
                                .forward = Vector3::Forward(),
                                .distance = float(i) * 6,
                                .flags = flags,
                                .tubeIndex = i / 5,
                                .roofHeight = roof});
    return lane;
}

TEST(SkyRouteLayoutTest, FlightsKeepClearOfSlides) {
    const std::vector<SkyLane> lanes{Lane(0, {}, 30), Lane(1, {40, 0, 0}, 30, ESkyTubeFlags::CLOSED, 3)};
    const SkyRouteClearance clearance(lanes, 3.5f, 3, 4);
    // The flights go from sample 0 to sample 28 of the open lane, that is from 0 to 168 m. Near
    // these two ends a flight may come close to its own slide, and elsewhere it may not. A tunnel
    // needs more height because of its roof.
    const struct {
        Vector3 point;
        bool isClear;
        const char* what;
    } cases[] = {{{0, 3.4f, 90}, false, "over an open slide"}, {{0, 3.6f, 90}, true, "higher"},
                 {{0, -3.4f, 90}, false, "below it"},          {{40, 3.6f, 90}, false, "over a tunnel"},
                 {{40, 7.6f, 90}, true, "well over it"},       {{0, 0.5f, 0}, true, "where it takes off"},
                 {{0, 0.5f, 168}, true, "where it lands"}};
    for (const auto& [point, isClear, what] : cases) {
        EXPECT_EQ(clearance.IsPointClearBetween(0, 0, 0, 28, point), isClear) << what;
        // One blocked point has to spoil the whole arc, even though the arc begins high above
        // everything.
        EXPECT_EQ(clearance.IsArcClearBetween(0, 0, 0, 28, std::vector{Vector3{0, 99, 0}, point, point}), isClear)
            << what;
    }
    // The freedom at the place of take-off does not hold inside a tunnel: height 2 is under the
    // roof at 3.
    EXPECT_FALSE(clearance.IsPointClearBetween(1, 0, 1, 28, {40, 2, 0})) << "nobody takes off through a roof";
    EXPECT_FALSE(clearance.IsPointClear(0, 0, 28, {40, 3.4f, 90}));
    EXPECT_FALSE(clearance.IsItemClear({0, 3.9f, 90}, 4, 3.5f));
    EXPECT_TRUE(clearance.IsItemClear({0, 4.1f, 90}, 4, 3.5f));

    const SkyLane& lane = lanes[0];
    const auto route = StraightRoute(160, "cccccccccc");
    // Puts all items at one height over the lane, from 0 to 144 m, and asks whether they hang over
    // it like a ceiling. The limit lies between 0.8 and 1.
    const auto isCeiling = [&](float height) {
        for (SkyRouteItem& item : route->items) item.position = {0, height, item.arcT * 160};
        return SkyRouteGeometry::IsRouteFloatingCeilingAboveTube(lane, 0, 29, route->items, 3, 6);
    };
    EXPECT_TRUE(isCeiling(1));
    EXPECT_FALSE(isCeiling(0.8f));
    EXPECT_TRUE(SkyRouteGeometry::IsCompletelyAboveTube(lane, 0, 29, route->neutralArc, 3, 6));
    // Samples 0 to 5 reach only 30 m, while the arc goes on to 160 m and so leaves this part of
    // the lane.
    EXPECT_FALSE(SkyRouteGeometry::IsCompletelyAboveTube(lane, 0, 5, route->neutralArc, 3, 6));

    // Height is ignored and a turn to the right is positive.
    EXPECT_THAT(SkyRouteGeometry::GetSignedTurn({0, 0, 1}, {1, 5, 1}), FloatNear(45, 0.01f));
    // An arc that drops straight down has no horizontal direction, so forward stands in for it.
    EXPECT_EQ(SkyRouteGeometry::GetExitForward(std::vector<Vector3>{{0, 9, 0}, {0, 0, 0}}), Vector3::Forward());
    const Bounds pool{{0, 0, 0}, {10, 1, 10}};
    // The margin shrinks the pool on each side: 10 - 1.5 = 8.5. Height plays no part. A margin
    // larger than the pool leaves no room, not even at its centre.
    EXPECT_TRUE(SkyRouteGeometry::IsInsidePoolXZ(pool, {8.5f, 50, 0}, 1.5f));
    EXPECT_FALSE(SkyRouteGeometry::IsInsidePoolXZ(pool, {8.6f, 0, 0}, 1.5f));
    EXPECT_FALSE(SkyRouteGeometry::IsInsidePoolXZ(pool, {}, 11));

    // The turn by 90 degrees lays the long side of the pad along x. With a radius of 1 it reaches
    // 4 + 1 = 5 there, but only 1 + 1 = 2 along z.
    SkyPadInfo pad{.position = {0, 0, 0}, .halfExtents = {1, 1, 4}, .rotation = Quaternion::Euler(0, 90, 0)};
    EXPECT_TRUE(pad.IsTouching({4.5f, 0, 0}, 1));
    EXPECT_FALSE(pad.IsTouching({0, 0, 4.5f}, 1));
}

TEST(SkyRouteLayoutTest, SeedsChangeWithEveryPlanAndRepeatTheirDraws) {
    // The same race gives another seed at each call, so two plans for it can differ.
    EXPECT_NE(FlyingRouteSeed::ForRace(5), FlyingRouteSeed::ForRace(5));
    SystemRouteRandom a(9), b(9);
    for (int i = 0; i < 100; ++i) {
        const int drawn = a.Range(-3, 4);
        EXPECT_TRUE(drawn >= -3 && drawn < 4);
        EXPECT_EQ(drawn, b.Range(-3, 4));
        const float value = a.Value();
        EXPECT_TRUE(value >= 0 && value < 1);
        EXPECT_EQ(value, b.Value());
        // Only a makes this call. If an empty range used up a draw, a and b would differ in the
        // next round.
        EXPECT_EQ(a.Range(7, 3), 7) << "without a draw";
    }
    FlyingRoutesDebug debug;
    EXPECT_STREQ(debug.GetModeName(), "remote config");
    // Without a size of its own the menu passes on the one it is given, and with 30 set it
    // replaces the 45.
    EXPECT_EQ(debug.GetShapeSize(45), 45);
    debug = {ESkyForceMode::SHAPES, 30};
    EXPECT_STREQ(debug.GetModeName(), "shapes");
    EXPECT_EQ(debug.GetShapeSize(45), 30);
}

}  // namespace
