#include "game/race/skyroutes/planning/SkyShapeLibrary.h"

#include <span>

namespace flumeway {

using namespace engine;

namespace {

constexpr float COIN_SPACING_METERS = 4;
constexpr int MIN_OUTLINE_POINTS = 8, MAX_OUTLINE_POINTS = 64;
constexpr float START_ANGLE_DEGREES = 90, FULL_TURN_DEGREES = 360;  // from the top, clockwise

float GetHalfHeight(float size) { return Max(size, 0.0f) * 0.5f; }
float GetHalfWidth(ESkyShapeId id, float halfHeight, float ovalWidthRatio) {
    return id == ESkyShapeId::OVAL ? halfHeight * Clamp01(ovalWidthRatio) : halfHeight;
}

float GetEllipsePerimeter(float a, float b) {  // Ramanujan's approximation
    return Pi * (3 * (a + b) - Sqrt(Max(0.0f, (3 * a + b) * (a + 3 * b))));
}

Vector2 OnCircle(float degrees) { return {Cos(degrees * DegreesToRadians), Sin(degrees * DegreesToRadians)}; }

SkyShapeLibrary::Outline BuildEllipse(float halfWidth, float halfHeight, int count) {
    SkyShapeLibrary::Outline points;
    for (int i = 0; i < count; ++i)
        points.push_back(OnCircle(START_ANGLE_DEGREES - float(i) * FULL_TURN_DEGREES / float(count)) *
                         Vector2{halfWidth, halfHeight});
    return points;
}

Vector2 EvaluatePerimeter(std::span<const Vector2> corners, float distance) {
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vector2 from = corners[i], to = corners[(i + 1) % corners.size()];
        const float length = Distance(from, to);
        if (length > SkyRouteConstants::NEAR_ZERO && distance <= length) return Lerp(from, to, distance / length);
        distance -= length;
    }
    return corners[0];
}

SkyShapeLibrary::Outline BuildPolygon(std::span<const Vector2> corners, int count) {
    float total = 0;
    for (size_t i = 0; i < corners.size(); ++i) total += Distance(corners[i], corners[(i + 1) % corners.size()]);
    SkyShapeLibrary::Outline points;
    for (int i = 0; i < count; ++i) points.push_back(EvaluatePerimeter(corners, total * float(i) / float(count)));
    return points;
}

}  // namespace

ESkyShapeId SkyShapeLibrary::Pick(IRouteRandom& random, ESkyShapeId previous) {
    constexpr ESkyShapeId ALL_SHAPES[] = {ESkyShapeId::OVAL, ESkyShapeId::CIRCLE, ESkyShapeId::DIAMOND,
                                          ESkyShapeId::STARBURST, ESkyShapeId::ORB};
    constexpr int COUNT = int(std::size(ALL_SHAPES));
    const int i = random.Range(0, COUNT);
    return ALL_SHAPES[ALL_SHAPES[i] == previous ? (i + 1) % COUNT : i];
}

float SkyShapeLibrary::GetPerimeter(ESkyShapeId id, float size, float ovalWidthRatio) {
    const float half = GetHalfHeight(size);
    switch (id) {
        case ESkyShapeId::SQUARE: return 8 * half;
        case ESkyShapeId::DIAMOND: return 4 * Sqrt(2 * half * half);
        default: return GetEllipsePerimeter(GetHalfWidth(id, half, ovalWidthRatio), half);
    }
}

int SkyShapeLibrary::GetOutlinePointCount(ESkyShapeId id, float size, float ovalWidthRatio) {
    const float count = GetPerimeter(id, size, ovalWidthRatio) / COIN_SPACING_METERS;
    return RoundToInt(Clamp(count, float(MIN_OUTLINE_POINTS), float(MAX_OUTLINE_POINTS)));
}

SkyShapeLibrary::Outline SkyShapeLibrary::GetOutline(ESkyShapeId id, float size, float ovalWidthRatio) {
    const float half = GetHalfHeight(size);
    const int count = GetOutlinePointCount(id, size, ovalWidthRatio);
    const Vector2 diamond[] = {{0, half}, {half, 0}, {0, -half}, {-half, 0}};
    const Vector2 square[] = {{half, half}, {half, -half}, {-half, -half}, {-half, half}};
    if (id == ESkyShapeId::DIAMOND) return BuildPolygon(diamond, count);
    if (id == ESkyShapeId::SQUARE) return BuildPolygon(square, count);
    return BuildEllipse(GetHalfWidth(id, half, ovalWidthRatio), half, count);
}

int SkyShapeLibrary::GetRayCoinCount(float rayLength) {
    return RoundToInt(Clamp(rayLength / COIN_SPACING_METERS, 1.0f, float(MAX_OUTLINE_POINTS)));
}

SkyShapeLibrary::Points SkyShapeLibrary::GetStarburstPoints(float size, IRouteRandom& random, float depthTiltDegrees) {
    constexpr int RAY_COUNT = 8, DEPTH_RAY = 0, OPPOSITE_RAY = DEPTH_RAY + RAY_COUNT / 2;
    const float half = GetHalfHeight(size);
    const int coins = GetRayCoinCount(half);
    const Vector2 tilt = OnCircle(random.Range(0.0f, Max(depthTiltDegrees, 0.0f)));
    const Vector2 around = OnCircle(random.Range(0.0f, FULL_TURN_DEGREES));
    const Vector3 depth{tilt.y * around.x, tilt.y * around.y, tilt.x};

    Points points;
    for (int ray = 0; ray < RAY_COUNT; ++ray) {
        const Vector3 across(OnCircle(START_ANGLE_DEGREES - float(ray) * FULL_TURN_DEGREES / RAY_COUNT));
        const Vector3 end = (ray == DEPTH_RAY ? depth : ray == OPPOSITE_RAY ? -depth : across) * half;
        for (int i = 1; i <= coins; ++i) points.push_back(end * (float(i) / float(coins)));
    }
    return points;
}

int SkyShapeLibrary::GetOrbArcInteriorCount(float size) {
    const float count = GetHalfHeight(size) * Pi / COIN_SPACING_METERS;
    return Clamp(RoundToInt(Min(count, float(MAX_OUTLINE_POINTS) + 1)) - 1, 0, MAX_OUTLINE_POINTS);
}

SkyShapeLibrary::Points SkyShapeLibrary::GetOrbPoints(float size) {
    const float half = GetHalfHeight(size);
    const int count = GetOrbArcInteriorCount(size);
    Points points{{0, -half, 0}};
    for (const Vector3 side : {Vector3::Right(), Vector3::Forward()}) {
        for (int i = 1; i <= count; ++i) {
            const float angle = float(i) * Pi / float(count + 1);
            points.push_back((side * Sin(angle) - Vector3::Up() * Cos(angle)) * half);
        }
        if (side == Vector3::Right()) points.push_back({0, half, 0});
    }
    return points;
}

}  // namespace flumeway
