/*
 * Chooses a coin pattern by weighted chance and lays out its points as fractions of a flight, side
 * offsets and heights within the band. The point count comes from the arc's length and the wanted
 * spacing, and each shape spends that count in its own way. The points hold no world positions, so
 * a pattern is independent of the arc's shape.
 */
#include "game/race/skyroutes/planning/SkyPatternLibrary.h"

#include "game/race/skyroutes/FlyingRouteRules.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr int PATTERN_COUNT = 5;
constexpr float PATTERN_START_T = 0.05f, PATTERN_END_T = 0.95f;
constexpr int MIN_POINTS = 3, MAX_POINTS = 30;

using Points = std::vector<SkyPatternPoint>;

// The callback gets the point's index, not its distance, so a shape repeats after a number of
// coins however far apart they hang. It returns the side offset as x and the height as y.
void AddRow(Points& points, int count, auto sideOffsetAndHeight) {
    for (int i = 0; i < count; ++i) {
        const Vector2 offset = sideOffsetAndHeight(float(i));
        points.push_back({SkyPatternLibrary::GetArcT(i, count), offset.x, offset.y});
    }
}

void AddRails(Points& points, int pairs) {
    constexpr float RAIL_HALF_WIDTH = 1.5f;
    for (int i = 0; i < pairs; ++i)
        for (const float side : {-RAIL_HALF_WIDTH, RAIL_HALF_WIDTH})
            points.push_back({SkyPatternLibrary::GetArcT(i, pairs), side, 0});
}

// A middle and six points round it; the lower ones lie flat on the neutral arc.
void AddRings(Points& points, int rings) {
    constexpr int RING_POINT_COUNT = 6;
    constexpr float RING_SIDE_METERS = 1.2f, FULL_TURN = 6.2832f;
    for (int ring = 0; ring < rings; ++ring) {
        const float arcT = SkyPatternLibrary::GetArcT(ring, rings);
        points.push_back({arcT, 0, 0});
        for (int i = 0; i < RING_POINT_COUNT; ++i) {
            const float angle = float(i) * FULL_TURN / RING_POINT_COUNT;
            // The side is in metres but the height is a part of the band's room, so a ring grows
            // taller where the band is higher.
            points.push_back({arcT, Cos(angle) * RING_SIDE_METERS, Max(0.0f, Sin(angle))});
        }
    }
}

}  // namespace

ESkyPatternId SkyPatternLibrary::Pick(IRouteRandom& random, const RouteRuleBlock& block, ESkyPatternId previous) {
    const auto weightOf = [&](int pattern) {
        // The previous pattern weighs nothing here, so it can return only through the fallback
        // below, when no other has any weight.
        return ESkyPatternId(pattern) == previous ? 0 : block.GetPatternWeight(ESkyPatternId(pattern));
    };
    float sum = 0;
    for (int i = 0; i < PATTERN_COUNT; ++i) sum += weightOf(i);
    if (sum <= 0) return previous == ESkyPatternId::NO_PATTERN ? ESkyPatternId::LINE : previous;
    // With weights 2, 0, 1 and a draw of 0.7, `left` starts at 2.1, falls to 0.1, stays there,
    // then drops below 0 at the third. The strict comparison keeps patterns of weight 0 from being
    // picked.
    float left = sum * random.Value();
    for (int i = 0; i < PATTERN_COUNT; ++i)
        if ((left -= weightOf(i)) < 0) return ESkyPatternId(i);
    return ESkyPatternId::LINE;
}

int SkyPatternLibrary::GetPointCount(float arcLength, float itemSpacing) {
    constexpr float MIN_SPACING = 0.5f;
    const float room = arcLength * (PATTERN_END_T - PATTERN_START_T);
    // One more point than gaps, since both ends carry one: 41 metres at spacing 2 leave 36.9
    // metres, 18 gaps and 19 points.
    return Clamp(FloorToInt(room / Max(itemSpacing, MIN_SPACING)) + 1, MIN_POINTS, MAX_POINTS);
}

float SkyPatternLibrary::GetArcT(int index, int count) {
    // Three points lie at 0.05, 0.5 and 0.95; a single one goes to the middle, as the division
    // needs at least two.
    return count < 2 ? 0.5f : Lerp(PATTERN_START_T, PATTERN_END_T, float(index) / float(count - 1));
}

SkyPattern SkyPatternLibrary::Create(ESkyPatternId id, float arcLength, float itemSpacing) {
    constexpr float WAVE_STEP = 1.2566f, SLALOM_STEP = 1.5708f, SLALOM_SIDE_METERS = 1.8f;  // radians for each point
    const int count = GetPointCount(arcLength, itemSpacing);
    SkyPattern pattern{id, {}};
    Points& points = pattern.points;
    points.reserve(size_t(count) * 2);
    switch (id) {
        case ESkyPatternId::WAVE:
            // The sine is moved into 0 to 1, so the wave stays between the neutral arc and the
            // upper edge; it repeats every five points.
            AddRow(points, count, [](float i) { return Vector2{0, (Sin(i * WAVE_STEP) + 1) * 0.5f}; });
            break;
        case ESkyPatternId::SLALOM:
            // A quarter turn for each point: middle, 1.8 metres right, middle, 1.8 metres left.
            AddRow(points, count, [](float i) { return Vector2{Sin(i * SLALOM_STEP) * SLALOM_SIDE_METERS, 0}; });
            break;
        case ESkyPatternId::DOUBLE_RAIL: AddRails(points, Max(2, count / 2)); break;
        // A ring takes seven points, so 19 give two rings.
        case ESkyPatternId::RING: AddRings(points, Max(1, count / 7)); break;
        default: AddRow(points, count, [](float) { return Vector2(); });
    }
    if (points.size() > MAX_POINTS) points.resize(MAX_POINTS);
    return pattern;
}

}  // namespace flumeway
