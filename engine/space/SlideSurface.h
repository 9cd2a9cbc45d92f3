// The surfaces of slides: a cross-section that is swept along a spline. What is drawn and what is
// ridden on have the same points.
#pragma once

#include "engine/space/Shape.h"
#include "engine/space/SplineCurve.h"

namespace engine {

// Points of the cross-section in the spline's frame, x to the right and y up. Those in `scaled` and the offset
// are multiplied by the spline's size there when `usesSampleSize` is set; `fixed` is added as it is.
struct SlideSection {
    std::vector<Vector2> scaled, fixed;
    Vector3 offset;  // right, up, forward
    bool usesSampleSize = true;

    bool operator==(const SlideSection&) const = default;

    // An open slide: a line across from right to left, lifted by shape(0..1) * exposure. Its inner side is the one
    // that faces the spline, so the floor must lie clearly below that, or above for a roof.
    static SlideSection Path(int slices, float size, float rotation, const Curve* shape, float exposure);
    // A tube, or a part of one: `revolve` degrees of a circle, that starts on the left.
    static SlideSection Tube(int sides, float revolve, float size, float rotation);

    Vector3 Center(const SplineSample& sample) const;
    Vector3 Point(const SplineSample& sample, int index) const;
    int Count() const { return static_cast<int>(scaled.size()); }
};

struct SurfaceMesh {
    std::vector<Vector3> positions, normals;
    std::vector<Vector2> uvs;  // from -1 on the left to 1 on the right, and the distance along the spline
    std::vector<int32_t> indices;

    void Clear() { positions.clear(), normals.clear(), uvs.clear(), indices.clear(); }
};

struct SweepOptions {
    double clipFrom = 0, clipTo = 1;  // percents
    float ringSpacing = 1;            // rings are at least so far apart, but for the last
    bool outward = false;             // fronts face away from the inner side
    bool caps = false;                // closes both ends; for closed sections

    bool operator==(const SweepOptions&) const = default;
};

// The samples that get a ring: the first, each that is far enough from the one before, and the last.
void PickRings(const SplineCurve& spline, const SweepOptions& options, std::vector<SplineSample>& rings);

// Replaces the mesh, whose points are given in the frame that `toLocal` leads to.
void Sweep(const SplineCurve& spline, const SlideSection& section, const SweepOptions& options, const Matrix4& toLocal,
           SurfaceMesh& mesh);

// The surface for the collision world, in the spline's frame. It reaches a little further than what is drawn, so that
// nothing slips through where slides meet. None for a surface without extent.
ShapeRef RideShape(const SplineCurve& spline, const SlideSection& section, double clipFrom = 0, double clipTo = 1);

}  // namespace engine
