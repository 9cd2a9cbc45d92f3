// The room in which a flight can go: the arc of a rider who lets go of the controls, and below and above it the arcs of
// one who dives and one who glides. The edges go with the neutral arc by horizontal distance from the launch, not by
// step, since the three fly at different speeds.
#pragma once

#include "engine/core/Maths.h"

#include <vector>

namespace flumeway {

class SkyArcBand {
public:
    using Arc = std::vector<engine::Vector3>;
    SkyArcBand(Arc neutral, Arc lower, Arc upper);  // each begins with the launch point

    const Arc& Neutral() const { return neutral; }
    float TotalLength() const { return totalLength; }  // of the neutral arc

    // `arcT` is a fraction of the neutral arc's length; `minHalfHeight` the least room above and below it.
    engine::Vector3 EvaluateNeutral(float arcT) const;
    engine::Vector3 EvaluateNeutral(float arcT, engine::Vector3& heading) const;
    float GetUpperRoom(float arcT, float minHalfHeight) const;
    float GetLowerRoom(float arcT, float minHalfHeight) const;
    // `height` is a part of the room above (1 to 0) or below (0 to -1); `sideOffset` in metres to the right.
    engine::Vector3 GetBandPoint(float arcT, float sideOffset, float height, float maxSideOffset,
                                 float minHalfHeight) const;
    bool IsInsideBand(engine::Vector3 item, float arcT, float maxSideOffset, float minHalfHeight) const;

private:
    using Table = std::vector<float>;
    static Table BuildCumulative(const Arc& arc);
    Table BuildHorizontal(const Arc& arc) const;
    static size_t FindSegment(const Table& table, float target);
    float GetHorizontal(engine::Vector3 point) const;
    static float SampleYAtHorizontal(const Arc& edge, const Table& horizontal, float target);

    Arc neutral, lower, upper;
    engine::Vector3 _launchPosition;
    Table _neutralCumulative, _lowerHorizontal, _upperHorizontal;
    float totalLength = 0;
};

// To the right of a flight; the world's right where it goes straight up or down.
engine::Vector3 SideAxisOf(engine::Vector3 heading);

}  // namespace flumeway
