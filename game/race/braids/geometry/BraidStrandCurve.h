// The course of a ready-made strand, for whoever authors one: smooth steps sideways and in height over a steady
// descent, as functions of the way forward. Nothing in a race reads it.
#pragma once

#include "engine/core/Maths.h"

#include <span>
#include <vector>

namespace flumeway {

struct BraidRamp {  // a smooth step from 0 to Delta
    float Z0 = 0;
    float Z1 = 0;
    float Delta = 0;

    float Value(float z) const;
    float Slope(float z) const;
};

class BraidStrandCurve {
public:
    static constexpr float BaseSlope = 0.05f;

    BraidStrandCurve(float entryX, float entryY) : EntryX(entryX), EntryY(entryY) {}

    float EntryX;
    float EntryY;
    std::vector<BraidRamp> Lateral;
    std::vector<BraidRamp> Vertical;
    // A bump sideways that makes it as long as its neighbours.
    bool HasEqualiser = false;
    float EqualiserZ0 = 0;
    float EqualiserZ1 = 0;
    float EqualiserSign = 1;
    float EqualiserAmplitude = 0;

    BraidStrandCurve& WithLateral(float z0, float z1, float delta);
    BraidStrandCurve& WithVertical(float z0, float z1, float delta);
    BraidStrandCurve& WithEqualiser(float z0, float z1, float sign);
    BraidStrandCurve Mirrored() const;  // its bump is still to be found

    engine::Vector3 Position(float z) const;
    engine::Vector3 Derivative(float z) const;
    std::vector<float> CollectKnots(float length) const;  // its ends and those of its ramps, in no order

private:
    std::vector<BraidRamp> GetEqualiserRamps() const;
};

struct BraidBezierKnot {
    engine::Vector3 Position;
    engine::Vector3 HandleIn;  // places, not offsets
    engine::Vector3 HandleOut;
};

namespace authoring {

struct BraidCurve {
    static constexpr float MaxKnotSpacing = 20;

    static float ArcLength(const BraidStrandCurve& strand, float length, int intervals);
    static void EqualiseLengths(std::span<BraidStrandCurve> strands, float length);
    static std::vector<BraidBezierKnot> ExportBezier(const BraidStrandCurve& strand, float length);
};

}  // namespace authoring
}  // namespace flumeway
