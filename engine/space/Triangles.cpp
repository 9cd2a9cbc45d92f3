#include "engine/space/Triangles.h"

#include "engine/space/Box4.h"

#include <cmath>

namespace engine {

namespace {

constexpr float Nowhere = 1e15f;  // where the unused triangles of a group stand

// Triangles reach this share of their size further for rays. Where two slides meet, the corners of both are rounded
// apart; a rider's ray exactly there must find one of them.
constexpr float EdgeReach = 1e-3f;

void SetLane(Vector3x4& v, int lane, Vector3 value) { v.x[lane] = value.x, v.y[lane] = value.y, v.z[lane] = value.z; }

float SquaredSize(const Box4& box) {
    const Float4 size = box.max - box.min, squares = size * size;
    return squares[0] + squares[1] + squares[2];
}

}  // namespace

Vector3 Triangles4::Normal(int lane) const {
    // In double precision, since slender triangles far from the origin have little area to tell it by.
    const Vector3 p = b[lane] - a[lane], q = c[lane] - a[lane];
    const double x = double{p.y} * q.z - double{p.z} * q.y, y = double{p.z} * q.x - double{p.x} * q.z,
                 z = double{p.x} * q.y - double{p.y} * q.x, length = std::sqrt(x * x + y * y + z * z);
    return length > 0 ? Vector3(float(x / length), float(y / length), float(z / length)) : Vector3{};
}

TriangleMesh::TriangleMesh(std::span<const Vector3> vertices, std::span<const int32_t> indices) {
    std::vector<MinMax> boxes;
    groups.reserve(indices.size() / 10);
    boxes.reserve(indices.size() / 10);
    int used = 4;
    float largest = 0;  // squared size of the largest triangle in the group
    Box4 ofGroup;
    const auto closeGroup = [&] {
        if (!groups.empty()) box.Add(boxes.emplace_back(ofGroup.Plain()));
    };
    const auto exists = [count = vertices.size()](int32_t index) { return size_t(index) < count; };
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        if (!exists(indices[i]) || !exists(indices[i + 1]) || !exists(indices[i + 2])) continue;
        const Vector3 a = vertices[indices[i]], b = vertices[indices[i + 1]], c = vertices[indices[i + 2]];
        if (!(Cross(b - a, c - a).LengthSquared() > 0)) continue;

        // Triangles that follow each other are mostly neighbours; where they are not, a new group begins.
        const Box4 tight = Box4::At(a).With(Box4::At(b)).With(Box4::At(c));
        const Float4 further = (tight.max - tight.min) * (2 * EdgeReach);
        const Box4 own{tight.min - further, tight.max + further}, joined = own.With(ofGroup);
        const float size = SquaredSize(own);
        largest = Max(largest, size);
        if (used == 4 || SquaredSize(joined) > 5 * largest) {
            closeGroup();
            const Vector3x4 nowhere = Vector3x4::All({Nowhere, Nowhere, Nowhere});
            groups.push_back({nowhere, nowhere, nowhere, {-1, -1, -1, -1}});
            used = 0;
            largest = size;
        }
        ofGroup = used == 0 ? own : joined;
        Triangles4& group = groups.back();
        SetLane(group.a, used, a);
        SetLane(group.b, used, b);
        SetLane(group.c, used, c);
        group.index[used++] = static_cast<int32_t>(i / 3);
    }
    closeGroup();
    groups.shrink_to_fit();
    tree.Build(boxes);
    tree.ShrinkToFit();
}

TriangleRay::TriangleRay(Vector3 from, Vector3 way) : from(from) {
    const float length[] = {Abs(way.x), Abs(way.y), Abs(way.z)};
    z = length[0] > length[1] ? (length[0] > length[2] ? 0 : 2) : (length[1] > length[2] ? 1 : 2);
    x = (z + 1) % 3;
    y = (z + 2) % 3;
    scale = 1 / way[z];
    slantX = way[x] * scale;
    slantY = way[y] * scale;
}

int TriangleRay::Meets(const Triangles4& triangles, float limit, Float4& share) const {
    // Slants space so that the ray runs along z from the origin; what is left is a question of signs in the plane.
    Float4 px[3], py[3], pz[3];
    const Vector3x4* corners[] = {&triangles.a, &triangles.b, &triangles.c};
    for (int i = 0; i < 3; i++) {
        const Float4* axes = &corners[i]->x;
        pz[i] = axes[z] - from[z];
        px[i] = axes[x] - from[x] - pz[i] * slantX;
        py[i] = axes[y] - from[y] - pz[i] * slantY;
    }
    const Float4 a = px[2] * py[1] - py[2] * px[1], b = px[0] * py[2] - py[0] * px[2],
                 c = px[1] * py[0] - py[1] * px[0];
    const Float4 sum = a + b + c;
    share = (a * pz[0] + b * pz[1] + c * pz[2]) * scale / sum;
    const Float4 edge = sum * -EdgeReach;
    const Int4 inside = (Min(Min(a, b), c) >= edge) | (Max(Max(a, b), c) <= edge);
    return Bits(inside & (sum != 0) & (share >= 0) & (share <= limit));
}

Vector3x4 Nearest(const Triangles4& triangles, const Vector3x4& point) {
    const Vector3x4 ab = triangles.b - triangles.a, ac = triangles.c - triangles.a;
    const Vector3x4 ap = point - triangles.a, bp = point - triangles.b, cp = point - triangles.c;
    const Float4 d1 = Dot(ab, ap), d2 = Dot(ac, ap), d3 = Dot(ab, bp), d4 = Dot(ac, bp), d5 = Dot(ab, cp),
                 d6 = Dot(ac, cp);
    const Float4 toA = d3 * d6 - d5 * d4, toB = d5 * d2 - d1 * d6, toC = d1 * d4 - d3 * d2, sum = toA + toB + toC;

    // The point is a + ab * v + ac * w. Each region that it may lie in overrules the ones before.
    Float4 v = toB / sum, w = toC / sum;
    const auto in = [&](Int4 region, Float4 regionV, Float4 regionW) {
        v = region ? regionV : v;
        w = region ? regionW : w;
    };
    const Float4 zero = Splat(0), one = Splat(1), alongBC = (d4 - d3) / ((d4 - d3) + (d5 - d6));
    in((toA <= 0) & (d4 - d3 >= 0) & (d5 - d6 >= 0), one - alongBC, alongBC);
    in((toB <= 0) & (d2 >= 0) & (d6 <= 0), zero, d2 / (d2 - d6));
    in((toC <= 0) & (d1 >= 0) & (d3 <= 0), d1 / (d1 - d3), zero);
    in((d6 >= 0) & (d5 <= d6), zero, one);
    in((d3 >= 0) & (d4 <= d3), one, zero);
    in((d1 <= 0) & (d2 <= 0), zero, zero);
    return triangles.a + ab * v + ac * w;
}

int SphereMeets(const Triangles4& triangles, Vector3 from, Vector3 way, float radius, float limit, Float4& share,
                Vector3x4& away) {
    // The distance to a triangle falls along a straight way and then only rises. Steps of gap / speed therefore
    // come up to the contact from this side and never pass it.
    constexpr float Touching = 2e-6f;
    const Vector3x4 step = Vector3x4::All(way);
    const Triangles4 near = From(triangles, from);
    Int4 moving = Int4{-1, -1, -1, -1}, met = Int4{};
    share = Splat(0);
    away = Vector3x4::All({});
    for (int i = 0; i < 24 && Bits(moving); i++) {
        const Vector3x4 center = step * share, out = center - Nearest(near, center);
        const Float4 distance = Sqrt(Dot(out, out)), gap = distance - radius, speed = Dot(out, step) / -distance;
        away = Select(moving, out, away);
        met |= moving & (gap <= Touching);
        moving &= (gap > Touching) & (speed > 0);
        const Float4 next = share + gap / speed;
        moving &= next <= limit;
        share = moving ? next : share;
    }
    return Bits(met | moving);  // whoever still moves grazes it, closer than anything here can tell
}

int BoxTouches(const Triangles4& triangles, Vector3 middle, const Vector3 (&axes)[3], Vector3 half) {
    // Seen from the box. Two convex bodies are apart when one of these directions has a gap between them: the
    // box's axes, the triangle's normal, and what is across an edge of each.
    const Vector3x4 origin = Vector3x4::All(middle), x = Vector3x4::All(axes[0]), y = Vector3x4::All(axes[1]),
                    z = Vector3x4::All(axes[2]);
    const auto seen = [&](const Vector3x4& corner) {
        const Vector3x4 p = corner - origin;
        return Vector3x4{Dot(p, x), Dot(p, y), Dot(p, z)};
    };
    const auto size = [](Float4 v) { return Max(v, -v); };
    const Vector3x4 a = seen(triangles.a), b = seen(triangles.b), c = seen(triangles.c);
    Int4 apart = (Min(Min(a.x, b.x), c.x) > half.x) | (Max(Max(a.x, b.x), c.x) < -half.x) |
                 (Min(Min(a.y, b.y), c.y) > half.y) | (Max(Max(a.y, b.y), c.y) < -half.y) |
                 (Min(Min(a.z, b.z), c.z) > half.z) | (Max(Max(a.z, b.z), c.z) < -half.z);
    if (Bits(apart) == 15) return 0;

    const Vector3x4 edges[] = {b - a, c - b, a - c}, normal = Cross(edges[0], edges[1]);
    apart |= size(Dot(normal, a)) > size(normal.x) * half.x + size(normal.y) * half.y + size(normal.z) * half.z;
    const Vector3x4 opposite[] = {c, a, b}, start[] = {a, b, c};
    for (int i = 0; i < 3; i++) {
        // Both ends of the edge lie equally far that way, so one of them and the opposite corner are enough.
        const Vector3x4 &e = edges[i], &p = start[i], &q = opposite[i];
        const auto gap = [&](Float4 s, Float4 t, Float4 reach) { return (Min(s, t) > reach) | (Max(s, t) < -reach); };
        apart |= gap(p.z * e.y - p.y * e.z, q.z * e.y - q.y * e.z, size(e.z) * half.y + size(e.y) * half.z);
        apart |= gap(p.x * e.z - p.z * e.x, q.x * e.z - q.z * e.x, size(e.z) * half.x + size(e.x) * half.z);
        apart |= gap(p.y * e.x - p.x * e.y, q.y * e.x - q.x * e.y, size(e.y) * half.x + size(e.x) * half.y);
    }
    return Bits(~apart);
}

}  // namespace engine
