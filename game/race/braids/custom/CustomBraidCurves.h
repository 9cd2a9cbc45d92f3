// Free curves of authored levels. An element id "Curve:n" names one; its points are seen from where it begins, x to the
// right, y up and z ahead.
#pragma once

#include "game/race/braids/geometry/LaneLine.h"
#include "game/race/track/CustomLevelData.h"

namespace flumeway {

struct CustomBraidCurves {
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;
    static constexpr float DefaultTurnRadius = 35;

    static std::string Token(int index);
    static bool TryParse(std::string_view id, int& index);
    static bool IsToken(std::string_view id);
    static const BraidCurve* Get(const std::vector<BraidCurve>& curves, std::string_view id);  // null: none

    static Vector3 ToWorld(Vector3 start, Vector2 heading, Vector3 local);
    static Vector3 ToLocal(Vector3 start, Vector2 heading, Vector3 world);
    // Empty for a curve without points.
    static LaneLine Build(Vector3 start, Vector2 heading, float startSlope, const BraidCurve& curve,
                          Vector3& endDirection);

    // For those who author them.
    static std::string Problem(const LaneLine& points);  // empty: none
    static BraidCurve Turn(float degrees, float radius, float slopeDegrees);
    static BraidCurve FromLine(const LaneLine& line, Vector2 heading, Vector3 endDirection, int innerPoints);
};

}  // namespace flumeway
