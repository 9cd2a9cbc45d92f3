// The course of a spline: a row of samples in the world that everything else reads. A percent is a
// share of the samples, not of the length; distances are measured from sample to sample.
#pragma once

#include "engine/core/Maths.h"

#include <span>
#include <vector>

namespace engine {

class FieldTable;

struct SplinePoint {
    Vector3 position;
    Vector3 handleIn, handleOut;  // places, not offsets; a Hermite spline finds its own
    Vector3 normal{0, 1, 0};      // roughly up
    float size = 1;

    bool operator==(const SplinePoint&) const = default;
    static const FieldTable& Fields();
};

enum class SplineType {
    Bezier,   // each point has two independent handles
    Hermite,  // runs smoothly through the points
};

struct SplineSample {
    double percent = 0;
    Vector3 position;
    Vector3 forward{0, 0, 1};  // towards higher percents
    Vector3 up{0, 1, 0};       // across `forward`
    float size = 1;
    float distance = 0;  // from the start

    Vector3 Right() const { return Cross(up, forward).Normalized(); }
    Quaternion Rotation() const { return Quaternion::LookRotation(forward, up); }
};

class SplineCurve {
public:
    // `sampleRate` samples for each stretch between two points, and one at the end.
    void Build(std::span<const SplinePoint> points, SplineType type, int sampleRate, const Matrix4& toWorld);

    std::span<const SplineSample> Samples() const { return samples; }
    float Length() const { return samples.empty() ? 0 : samples.back().distance; }

    // Percents are clamped to 0..1. Without samples, everything is at the origin.
    SplineSample Evaluate(double percent) const;
    SplineSample EvaluatePoint(int index) const;  // at a control point
    float DistanceAt(double percent) const { return Evaluate(percent).distance; }
    double PercentAt(float distance) const;
    double Travel(double percent, float distance) const { return PercentAt(DistanceAt(percent) + distance); }
    // The percent in the given range where the curve is nearest to a point; the first of equal ones.
    double Project(Vector3 point, double from = 0, double to = 1) const;

private:
    std::vector<SplineSample> samples;
    int sampleRate = 1;
};

}  // namespace engine
