// A spline on a scene object, which it follows wherever that goes. It works while disabled or inactive.
#pragma once

#include "engine/scene/Component.h"
#include "engine/space/SplineCurve.h"

namespace engine {

ENUM_NAMES(SplineType, Bezier, Hermite)

class Spline final : public Component {
    COMPONENT_TYPE(Spline, Component)

public:
    const SplineCurve& Curve() const;  // in the world, as the object stands now

    std::span<const SplinePoint> Points() const { return points; }  // in the object's frame
    void SetPoints(std::vector<SplinePoint> newPoints, SplineType newType);
    void SetWorldPoints(std::vector<SplinePoint> newPoints, SplineType newType);
    SplineType GetSplineType() const { return type; }
    int SampleRate() const { return sampleRate; }  // samples between two points
    void SetSampleRate(int value);

    // The curve is never out of date; this has the generators that follow it make their meshes anew.
    void Rebuild();
    int Version() const { return version; }  // changes with the points

protected:
    void OnFieldsRead() override { Changed(); }

private:
    void Changed() { version++, isOld = true; }

    std::vector<SplinePoint> points;
    SplineType type = SplineType::Bezier;
    int sampleRate = 20;

    int version = 0;
    mutable SplineCurve curve;
    mutable Matrix4 builtAt;
    mutable bool isOld = true;
};

}  // namespace engine
