// Triangles in groups of four, and how a ray, a sphere or a box meets them. Surfaces are thin and
// met from both sides; the front is where the corners run clockwise, which is where the normal
// (b - a) x (c - a) points in this left-handed space.
#pragma once

#include "engine/space/BoundsTree.h"

namespace engine {

struct Triangles4 {
    Vector3x4 a, b, c;
    int32_t index[4];

    Vector3 Normal(int lane) const;  // zero for a triangle without area
};

// The same, seen from a point: near the origin, single precision tells small things apart.
inline Triangles4 From(const Triangles4& triangles, Vector3 point) {
    const Vector3x4 origin = Vector3x4::All(point);
    return {triangles.a - origin, triangles.b - origin, triangles.c - origin, {}};
}

class TriangleMesh {
public:
    // Three indices for each triangle. Triangles without area, or with corners that do not exist, are left out.
    TriangleMesh(std::span<const Vector3> vertices, std::span<const int32_t> indices);

    const MinMax& Box() const { return box; }
    const BoundsTree& Tree() const { return tree; }  // its items are the groups
    const std::vector<Triangles4>& Groups() const { return groups; }

private:
    std::vector<Triangles4> groups;
    BoundsTree tree;
    MinMax box;
};

// Made once for each ray. Nothing slips between neighbours, nor between two slides that meet.
class TriangleRay {
public:
    TriangleRay(Vector3 from, Vector3 way);
    // Where the ray meets them, as a share of the way in [0, limit]. Bit i of the answer tells whether it does.
    int Meets(const Triangles4& triangles, float limit, Float4& share) const;

private:
    Vector3 from;
    int x, y, z;  // the axes, the ray's longest last
    float slantX, slantY, scale;
};

// The points of the triangles that are nearest to each point.
Vector3x4 Nearest(const Triangles4& triangles, const Vector3x4& point);

// A sphere that touches or cuts a triangle where it starts meets it at 0. `away` leads from the point that is
// touched to the sphere's centre.
int SphereMeets(const Triangles4& triangles, Vector3 from, Vector3 way, float radius, float limit, Float4& share,
                Vector3x4& away);

// Which triangles touch a box with the given middle, axes and half sizes.
int BoxTouches(const Triangles4& triangles, Vector3 middle, const Vector3 (&axes)[3], Vector3 half);

}  // namespace engine
