/*
 * Keeps a spline's points in its object's frame and builds the world curve from them on demand.
 * Setters only mark the curve as old through Changed(); the next Curve() builds it, as it does
 * when the object's world matrix differs from the one last used.
 */
#include "engine/space/Spline.h"

#include "engine/space/SlideGenerator.h"

namespace engine {

FIELDS(SplinePoint, position, handleIn, handleOut, normal, size)
FIELDS(Spline, points, type, sampleRate)

const SplineCurve& Spline::Curve() const {
    const Matrix4& place = Owner().World();
    if (isOld || !(place == builtAt)) {
        curve.Build(points, type, sampleRate, place);
        builtAt = place;
        isOld = false;
    }
    // This leads to the cached curve itself, which a later call may build anew in place.
    return curve;
}

void Spline::SetPoints(std::vector<SplinePoint> newPoints, SplineType newType) {
    points = std::move(newPoints);
    type = newType;
    Changed();
}

void Spline::SetWorldPoints(std::vector<SplinePoint> newPoints, SplineType newType) {
    const Matrix4 toLocal = Owner().World().AffineInverse();
    for (SplinePoint& point : newPoints) {
        point.position = toLocal.Point(point.position);
        point.handleIn = toLocal.Point(point.handleIn);
        point.handleOut = toLocal.Point(point.handleOut);
        point.normal = toLocal.Direction(point.normal);
    }
    SetPoints(std::move(newPoints), newType);
}

void Spline::SetSampleRate(int value) {
    if (value == sampleRate) return;
    sampleRate = value;
    Changed();
}

void Spline::Rebuild() {
    for (SlideGenerator* generator : SlideGenerator::Active()) {
        if (generator->spline == Ref<Spline>(this)) generator->Rebuild();
    }
}

}  // namespace engine
